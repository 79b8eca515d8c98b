namespace Veyra.Server;

// PENDING(shell)
public sealed class GoalData : SafeSaveObject
{
    public override string ObjectId => SaveKeys.Goals;
    public override UserDataStorageType StorageType => UserDataStorageType.SmallAndFast;
}
