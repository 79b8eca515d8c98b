using Veyra.Core;

namespace Veyra.EnvironmentCustomisation;

// The six rooms. Players' records keep the numbers of their places, so a new place goes at the end of its enumeration.

public enum Home01EnvironmentItemTypes
{
    Couch, Curtain, Floor, Lamp, Picture, Rug, Shelf, SideTable, Table, Wall, Plant, Certificate, Memorabilia, HobbyItem, Window, Box1,
    Box2, Box3, TopWindow, EventItem1, EventItem2, EventItem3,
}

public sealed class Home01EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Home;
    public override int EnvironmentLevelID => 0;
    public override Type SlotType => typeof(Home01EnvironmentItemTypes);
}

public sealed class EnvironmentHome01 : CustomisedEnvironmentBase<Home01EnvironmentCustomisationItemsDatabase>
{
    protected override bool StartsFurnished => true;
}

public enum Home02EnvironmentItemTypes
{
    Couch, Curtains, Door, Flooring, Lamp, Light, Painting, Plant, Rug, Shelf, SideChair, Table, TV, Wallpaper, Window,
}

public sealed class Home02EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Home;
    public override int EnvironmentLevelID => 1;
    public override Type SlotType => typeof(Home02EnvironmentItemTypes);
}

public sealed class EnvironmentHome02 : CustomisedEnvironmentBase<Home02EnvironmentCustomisationItemsDatabase>;

public enum Home03EnvironmentItemTypes
{
    Couch, Curtains, Door, Flooring, Lamp, Light, Painting, Plant, Rug, Shelf, SideTable, Table, TV, Wallpaper, Window,
}

public sealed class Home03EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Home;
    public override int EnvironmentLevelID => 2;
    public override Type SlotType => typeof(Home03EnvironmentItemTypes);
}

public sealed class EnvironmentHome03 : CustomisedEnvironmentBase<Home03EnvironmentCustomisationItemsDatabase>;

public enum Office01EnvironmentItemTypes
{
    Backdrop, Chair, Computer, Desk, Plant, Lamp, DecorL, DecorR, Stand, Left,
}

public sealed class Office01EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Office;
    public override int EnvironmentLevelID => 0;
    public override Type SlotType => typeof(Office01EnvironmentItemTypes);
}

public sealed class EnvironmentOffice01 : CustomisedEnvironmentBase<Office01EnvironmentCustomisationItemsDatabase>;

public enum Office02EnvironmentItemTypes
{
    Chair, Computer, Desk, DecorR, DecorL, PetSpace, Mat, Plant, Backdrop,
}

public sealed class Office02EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Office;
    public override int EnvironmentLevelID => 1;
    public override Type SlotType => typeof(Office02EnvironmentItemTypes);
}

public sealed class EnvironmentOffice02 : CustomisedEnvironmentBase<Office02EnvironmentCustomisationItemsDatabase>;

public enum Office03EnvironmentItemTypes
{
    Chair, Computer, Desk, Door, Flooring, Lounge, Lights, Plant, Shelves, Table, Curtains, Wallpaper, Window,
}

public sealed class Office03EnvironmentCustomisationItemsDatabase : EnvironmentCustomisationItemsDatabase
{
    public override HubWorldEnvironments EnvironmentType => HubWorldEnvironments.Office;
    public override int EnvironmentLevelID => 2;
    public override Type SlotType => typeof(Office03EnvironmentItemTypes);
}

public sealed class EnvironmentOffice03 : CustomisedEnvironmentBase<Office03EnvironmentCustomisationItemsDatabase>;
