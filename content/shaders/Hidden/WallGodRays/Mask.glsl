// Where the camera sees through a wall's enclosed holes. Pass 0 draws their cells white, and pass 1 draws the wall over
// them in black, which leaves the holes' true outline.
#include "surface.glsl"

#ifdef VERTEX
void main() { gl_Position = _ViewProjection * vec4(WorldPosition(_position), 1.0); }
#elif defined(PASS_1)
void main() { _output = vec4(0.0, 0.0, 0.0, 1.0); }
#else
void main() { _output = vec4(1.0); }
#endif
