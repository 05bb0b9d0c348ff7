#pragma once
#include <epoxy/gl.h>

namespace engine {

// While it lives, the driver passes for that of a phone, whose shaders compute with halves. Software does so as well then.
class PhoneGpu {
public:
    PhoneGpu() {
        glGetString(GL_RENDERER);  // The first call finds the driver's function.
        getString = epoxy_glGetString;
        epoxy_glGetString = [](GLenum name) {
            return name == GL_RENDERER ? reinterpret_cast<const GLubyte*>("a phone") : getString(name);
        };
    }
    ~PhoneGpu() { epoxy_glGetString = getString; }
    PhoneGpu(const PhoneGpu&) = delete;

private:
    static inline PFNGLGETSTRINGPROC getString;
};

}  // namespace engine
