namespace Engine;

enum AnimatorComparison { Equal, NotEqual, Above, Below }
