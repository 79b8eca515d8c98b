namespace Veyra.Match3;

/// <summary>
/// The squares, by index, to which a tile may move from its own: straight on and to both sides. Where there is none stands the
/// index behind the last square, which never is open.
/// </summary>
readonly record struct FallTargets(int Straight, int Left, int Right);
