namespace Veyra.Core;

public static class VeyraConsts
{
    public static class Debug
    {
        /// <summary>Shows parts of scenes that are for developers only.</summary>
        public static bool IsDebugMode => false;
    }
}
