namespace Engine;

enum FilterKind { Low, High, Band }
