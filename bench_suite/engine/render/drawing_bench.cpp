/*
 * Times the processor's share of drawing a frame, with the cost of the GL driver taken out. The
 * benchmark builds a scene of static meshes, skinned fighters and one large wall, and draws it
 * once with the real driver. Then a SilentDriver replaces a fixed list of GL entry points with
 * empty functions, and only after that does the timed loop start. Each pass moves the fighters,
 * touches the wall's mesh and draws, so the work for changed transforms, bones and geometry recurs
 * in every frame.
 */
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <functional>

#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/device/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/mesh_shape.h"
#include "engine/render/skinned_mesh_renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/space/rotation.h"

namespace engine {
namespace {

// While it lives, the driver does nothing: what is left is our own share of a frame.
class SilentDriver {
public:
    // The epoxy names are global function pointers, so replacing them affects every GL call in the
    // process made through them, not just those of this benchmark. An entry point that isn't
    // listed here still reaches the real driver.
    SilentDriver() {
        Silence(epoxy_glActiveTexture);
        Silence(epoxy_glBindBuffer);
        Silence(epoxy_glBindBufferBase);
        Silence(epoxy_glBindFramebuffer);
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
        Silence(epoxy_glDrawArrays);
        Silence(epoxy_glDrawElements);
        Silence(epoxy_glEnable);
        Silence(epoxy_glFramebufferTextureLayer);
        Silence(epoxy_glPolygonOffset);
        Silence(epoxy_glUniform1fv);
        Silence(epoxy_glUniform4fv);
        Silence(epoxy_glUniformMatrix4fv);
        Silence(epoxy_glUseProgram);
        Silence(epoxy_glVertexAttrib4f);
        Silence(epoxy_glViewport);
    }
    ~SilentDriver() {
        for (const auto& restore : _restore) restore();
    }

private:
    // The template deduces result and argument types from the pointer, so one function serves
    // every GL signature.
    template <class Result, class... Arguments>
    void Silence(Result (*&function)(Arguments...)) {
        // The lambda refers to the global pointer itself, which outlives this call, but keeps the
        // old address by value, as the next statement overwrites it.
        _restore.push_back([&function, original = function] { function = original; });
        // Without captures the lambda converts to a plain function pointer. Result() is valid for
        // void too, and gives zero for numeric results.
        function = [](Arguments...) -> Result { return Result(); };
    }

    std::vector<std::function<void()>> _restore;
};

// A range with 300 trees and rocks of 12 materials, two fighters of 24 bones each who move, and the wall of one of them
// changed in every frame.
void draw_duel_cpu(benchmark::State& state) {
    Application application({.data = {}, .content = "content"});
    Window window({.title = "bench", .size = {540, 960}, .inMemory = true});
    application.screen = window.GetScreen();
    Graphics& graphics = *application.graphics;
    graphics.Open();

    std::vector<std::unique_ptr<Mesh>> meshes;
    std::vector<std::unique_ptr<Material>> materials;
    for (int i = 0; i < 12; ++i) {
        meshes.push_back(std::make_unique<Mesh>(MeshShape{.kind = "sphere"}.Build()));
        materials.push_back(std::make_unique<Material>("lit"));
        // The float divisor keeps the fraction: red runs from 0 to 11/12, where integer division
        // would give 0 for all twelve.
        materials.back()->SetColor("_Color", Color{i / 12.f, 0.5f, 0.5f, 1});
    }
    Random& random = *application.random;
    for (int i = 0; i < 300; ++i) {
        MeshRenderer& thing = SceneObject::Create("thing").AddComponent<MeshRenderer>();
        // Neighbours differ in mesh but share a material in runs of 25: object 37 gets mesh 1 and
        // material 1, object 299 gets mesh 11 and material 11. So each material is combined with
        // all 12 meshes.
        thing.SetMesh(meshes[i % 12].get());
        thing.SetSharedMaterial(materials[i / 25].get());
        thing.GetTransform().SetPosition({random.Range(-60.f, 60.f), 0, random.Range(0.f, 250.f)});
    }

    Mesh skin(MeshShape{.kind = "sphere"}.Build());
    skin.Edit().bindPoses.assign(24, mat4(1));
    // There must be one weight entry per vertex, so the count is taken from the positions just
    // built.
    skin.Edit().weights.resize(skin.GetData().positions.size());
    std::vector<Transform*> fighters;
    for (const float z : {3.f, 200.f}) {
        SceneObject& fighter = SceneObject::Create("fighter");
        fighter.GetTransform().SetPosition({0, 0, z});
        std::vector<Ref<Transform>> bones;
        // The bones are children of the fighter, so moving the fighter moves all 24. Their number
        // matches the bind poses of the skin.
        for (int i = 0; i < 24; ++i) bones.push_back(&SceneObject::Create("bone", &fighter).GetTransform());
        SkinnedMeshRenderer& body = fighter.AddComponent<SkinnedMeshRenderer>();
        body.SetMesh(&skin);
        body.SetBones(bones);
        body.SetSharedMaterial(materials[0].get());
        fighters.push_back(&fighter.GetTransform());
    }

    Mesh blocks;
    // All copies get the identity matrix and lie in one place: the amount of geometry counts here,
    // not its look.
    for (int i = 0; i < 700; ++i) blocks.Edit().Append(MeshShape{}.Build(), mat4(1));
    MeshRenderer& wall = SceneObject::Create("wall").AddComponent<MeshRenderer>();
    wall.SetMesh(&blocks);
    wall.SetSharedMaterial(materials[1].get());
    wall.GetTransform().SetPosition({0, 0, 5});

    SceneObject::Create("sun").AddComponent<DirectionalLight>().GetTransform().SetRotation(Euler(40, 50, 0));
    SceneObject::Create("Main Camera").AddComponent<Camera>();
    graphics.DrawFrame();
    // Declared last, so it's destroyed first: the real functions are back before the meshes,
    // materials and window above are destroyed.
    const SilentDriver silence;
    for (auto _ : state) {
        for (Transform* fighter : fighters) fighter->SetLocalPosition(fighter->GetLocalPosition() + vec3(0.001f, 0, 0));
        // Asking for the editable data stands for a change. The geometry stays the same, so the
        // work doesn't grow from frame to frame.
        blocks.Edit();
        graphics.DrawFrame();
    }
    graphics.Close();
}
BENCHMARK(draw_duel_cpu)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
