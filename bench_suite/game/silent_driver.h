/*
 * Replaces libepoxy's global function pointers with stubs that ignore their arguments, and puts
 * the former pointers back on destruction. The constructor picks the calls one by one, so a GL
 * function outside its list still reaches the driver. As the pointers are global, the change holds
 * for the whole program, and nested instances have to end in reverse order.
 */
#pragma once
#include <epoxy/gl.h>

#include <functional>
#include <vector>

namespace engine {

// While it lives, the driver does nothing but compile shaders: what is left is our own share of a frame.
class SilentDriver {
public:
    SilentDriver() {
        Silence(epoxy_glActiveTexture);
        Silence(epoxy_glBindBuffer);
        Silence(epoxy_glBindBufferBase);
        Silence(epoxy_glBindFramebuffer);
        Silence(epoxy_glBindRenderbuffer);
        Silence(epoxy_glBindTexture);
        Silence(epoxy_glBindVertexArray);
        Silence(epoxy_glBlendFuncSeparate);
        Silence(epoxy_glBlitFramebuffer);
        Silence(epoxy_glBufferData);
        Silence(epoxy_glBufferSubData);
        Silence(epoxy_glClear);
        Silence(epoxy_glClearColor);
        Silence(epoxy_glCullFace);
        Silence(epoxy_glDepthMask);
        Silence(epoxy_glDisable);
        Silence(epoxy_glDisableVertexAttribArray);
        Silence(epoxy_glDrawArrays);
        Silence(epoxy_glDrawElements);
        Silence(epoxy_glEnable);
        Silence(epoxy_glEnableVertexAttribArray);
        Silence(epoxy_glFramebufferRenderbuffer);
        Silence(epoxy_glFramebufferTexture2D);
        Silence(epoxy_glFramebufferTextureLayer);
        Silence(epoxy_glInvalidateFramebuffer);
        Silence(epoxy_glPolygonOffset);
        // The stub writes nothing, so the caller's pixel buffer keeps whatever it held before.
        Silence(epoxy_glReadPixels);
        Silence(epoxy_glRenderbufferStorageMultisample);
        Silence(epoxy_glScissor);
        Silence(epoxy_glTexImage2D);
        Silence(epoxy_glTexParameteri);
        Silence(epoxy_glTexStorage2D);
        Silence(epoxy_glTexStorage3D);
        Silence(epoxy_glTexSubImage2D);
        Silence(epoxy_glUniform1fv);
        Silence(epoxy_glUniform1i);
        Silence(epoxy_glUniform2fv);
        Silence(epoxy_glUniform3fv);
        Silence(epoxy_glUniform4fv);
        Silence(epoxy_glUniformMatrix4fv);
        Silence(epoxy_glUseProgram);
        Silence(epoxy_glVertexAttrib4f);
        Silence(epoxy_glVertexAttribIPointer);
        Silence(epoxy_glVertexAttribPointer);
        Silence(epoxy_glViewport);
    }
    ~SilentDriver() {
        for (const auto& restore : _restore) restore();
    }

private:
    template <class Result, class... Arguments>
    void Silence(Result (*&function)(Arguments...)) {
        // The pointer is copied before the next line overwrites it, while the reference leads back
        // to the global that has to be restored.
        _restore.push_back([&function, original = function] { function = original; });
        // A lambda without captures converts to a plain function pointer. `Result()` is valid for
        // void too, so one template fits every signature.
        function = [](Arguments...) -> Result { return Result(); };
    }

    std::vector<std::function<void()>> _restore;
};

}  // namespace engine
