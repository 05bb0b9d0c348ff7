#pragma once
// An effect of many small particles that fly and fade, such as sparks, dust or smoke. One component makes one kind of
// particle. The effects on the objects below it play and stop with it.
//
//     { "type": "ParticleEffect", "materials": ["materials/glow"], "duration": 0.1, "bursts": [{ "count": [12, 18] }],
//       "lifetime": [0.2, 0.5], "speed": [3, 8], "angle": 40, "gravity": 9.8, "size": [0.02, 0.04], "stretch": 0.05,
//       "colors": [[1, 0.95, 0.7, 1], [1, 0.5, 0.1, 0]] }
//
// Each particle draws a random value between the two numbers of a pair. Lengths follow the scale of the object. Effects
// run without a screen too.
#include <vector>

#include "engine/render/draw_list.h"
#include "engine/render/renderer.h"

namespace engine {

struct ParticleBurst {
    float time = 0;  // seconds from the start
    vec2 count{10};

    static void Describe(Fields<ParticleBurst>& fields);
};

class ParticleEffect : public Renderer {
    REFLECTED(ParticleEffect, Renderer)
    static void Describe(Fields<ParticleEffect>& fields);

public:
    enum class Shape : uint8_t {
        Disc,
        Ball,  // Particles fly away from its centre.
        Box,
    };

    ParticleEffect() { castsShadow = false; }

    // ---- when

    bool playsAtOnce = true;  // whenever it becomes active
    bool loops = false;
    float delay = 0;                    // seconds before anything appears
    float duration = 1;                 // seconds in which they appear
    float rate = 0;                     // a second
    std::vector<ParticleBurst> bursts;  // in order of time
    int limit = 300;                    // no more than that at a time

    // ---- from where, and how they fly

    vec3 way{0, 0, 1};  // the direction of flight, which is square to the disc; on a canvas, z can't be seen
    Shape shape = Shape::Disc;
    vec3 area{0};         // metres from side to side
    float angle = 0;      // how far they stray from that direction, in degrees; 180 means all around
    vec2 speed{1};        // metres a second
    float gravity = 0;    // metres a second and second; below 0 they rise
    float drag = 0;       // In a second, the speed falls by the factor exp(-drag).
    bool inWorld = true;  // Particles stay behind when the object moves.
    vec2 lifetime{1};     // seconds

    // ---- how they look

    Ref<Mesh> mesh;            // Particles are solid and tumble. Without a mesh they are pictures that face the camera.
    vec2 size{0.1f};           // metres
    vec2 turn{0, 360};         // degrees
    vec2 spin{0};              // degrees a second
    float sizeAfar = 0;        // the least size for each metre of distance, for what must be seen from afar
    float stretch = 0;         // stretches them along their flight by the way of so many seconds
    std::vector<Color> tints;  // Each particle has one of these.
    // These multiply size and tint over a particle's life, in equal steps.
    std::vector<float> sizes;
    std::vector<Color> colors;

    // ---- These act on all effects below as well.

    // Starts from the beginning. Particles that already fly go on.
    void Play();
    // No more particles appear. Those that fly live on.
    void Stop();
    void StopAndClear();
    // True while particles appear or fly.
    bool IsPlaying() const;
    int GetAliveCount() const;
    // The seconds since it last began, up to the duration.
    float GetTime() const { return std::max(_time, 0.f); }

    // Returns the particles as triangles in the world that face `eye`. The mesh is valid until the next call.
    Mesh& GetTriangles(const DrawList::Eye& eye);

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    struct Particle {
        vec3 position, velocity;  // in the world, or relative to the object
        vec3 axis;                // of its spin
        float angle, spin;        // degrees
        float size;
        float age, lifetime;
        Color tint;
    };

    void Begin();
    void End();
    void Move(Particle& particle, float seconds) const;
    // Adds the particles of a span of `seconds` that began `before` seconds ago.
    void Emit(float seconds, float before);
    void Add(float before);
    void AddPicture(const Particle& particle, const vec3& position, float size, ColorBytes color,
                    const DrawList::Eye& eye);
    void AddPiece(const Particle& particle, const vec3& position, float size, const Color& color);

    std::vector<Particle> _particles;
    bool _isEmitting = false;
    bool _isNew = false;  // It has had no frame yet.
    float _time = 0;      // negative during the delay
    size_t _nextBurst = 0;
    float _owed = 0;     // the fraction of a particle that the rate has added so far
    vec3 _lastPlace{0};  // the object's position in the last frame
    Mesh _triangles;
};

}  // namespace engine
