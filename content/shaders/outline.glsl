// A border around a model: the model once more, swollen along its normals. Its material draws the back faces only.
#include "surface.glsl"

uniform vec4 _Color;   // = 0 0 0 1
uniform float _Width;  // = 0.028

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(WorldPosition(_position + _normal * _Width), 1.0); }
#else
void main() { _output = _Color; }
#endif
