namespace Engine.Tests;

public sealed class MotionTemplateTests : ContentTest
{
    [Fact]
    public void Each_copy_of_a_template_has_its_own_animator_and_particles()
    {
        Write("door.animator.xml", """
            <Animator> <Bool name="Open" /> <State name="Shut"> <Go to="Open" when="Open" /> </State> <State name="Open" />
              <Clip name="Open" seconds="0.5">
                  <Keys of="Leaf" field="Transform.LocalScale.x"> <Key at="0" value="1" /> <Key at="0.5" value="0" /> </Keys>
                <Event at="0.5" call="#Dust.ParticleSystem.Emit(5)" />
              </Clip>
            </Animator>
            """);
        Write("door.xml", """
            <Object name="Door"> <Animator controller="door" />
              <Object name="Leaf" />
              <Object name="Dust">
                <ParticleSystem emits="false" startLifetime="1 2" sizeOverLife="0 1; 1 0" startColor="#FF0000">
                  <bursts> <ParticleBurst time="0.5" count="3 6" /> </bursts>
                </ParticleSystem>
              </Object>
            </Object>
            """);
        var template = ContentCatalogue.Load<SceneObject>("door");
        SceneObject first = template.Instantiate(), second = template.Instantiate();
        first.GetComponent<Animator>()!.SetBool("Open", true);
        Step(4);
        Assert.Equal((0, 1), (first.Transform.Find("Leaf")!.LocalScale.X, second.Transform.Find("Leaf")!.LocalScale.X));
        ParticleSystem dust = first.GetComponentInChildren<ParticleSystem>()!, other = second.GetComponentInChildren<ParticleSystem>()!;
        Assert.Equal((5, 0), (dust.ParticleCount, other.ParticleCount));
        Assert.Equal(new NumberRange(3, 6), dust.Bursts[0].Count);
        Assert.NotSame(dust.Bursts[0], other.Bursts[0]);
        Assert.Empty(Log);
    }

    [Fact]
    public void The_content_check_finds_missing_objects_and_methods_in_animators()
    {
        Write("door.animator.xml", """
            <Animator> <State name="Open" />
              <Clip name="Open"> <Keys of="Leav" field="Transform.LocalScale.x"> <Key at="0" value="1" /> </Keys>
                <Event at="0" call="Slam" />
              </Clip>
            </Animator>
            """);
        Write("door.xml", """<Object name="Door"> <Animator controller="door" /> <Object name="Leaf" /> </Object>""");
        Assert.Collection(ContentCheck.Run(),
            f => Assert.Equal("door.animator.xml(2): \"Door\" has no object at \"Leav\" below it. Did you mean Leaf?", f.Message),
            f => Assert.StartsWith("door.animator.xml(3): \"Door\" has no public method called Slam.", f.Message));
    }
}
