namespace Engine;

public enum ProgramLoadStage { BeforeFirstScene, AfterFirstScene }
