namespace Larkspur.Tweening;

public enum LoopType { Reset, YoYo }
