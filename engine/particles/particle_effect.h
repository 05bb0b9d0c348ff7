#pragma once
// Many small things that fly and fade: sparks, chips, dust, smoke. One component is one kind of them; the effects on the
// objects below it play, stop and end with it.
//
//     { "type": "ParticleEffect", "materials": ["materials/glow"], "duration": 0.1, "bursts": [ { "count": [12, 18] } ],
//       "lifetime": [0.2, 0.5], "speed": [3, 8], "angle": 40, "gravity": 9.8, "size": [0.02, 0.04], "stretch": 0.05,
//       "colors": [[1, 0.95, 0.7, 1], [1, 0.5, 0.1, 0]] }
//
// Pairs are the least and the most, from which each particle draws. Lengths are those of the object, which may be
// scaled. Everything runs without a screen too.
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
        Ball,  // they fly away from its centre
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

    vec3 way{0, 0, 1};  // where they fly; the disc lies across it. On a canvas nobody sees it go along z
    Shape shape = Shape::Disc;
    vec3 area{0};         // metres from side to side
    float angle = 0;      // how far they stray from their way, degrees; 180 for all around
    vec2 speed{1};        // metres a second
    float gravity = 0;    // metres a second and second; below 0 they rise
    float drag = 0;       // which part of the speed is lost in a second, about
    bool inWorld = true;  // they stay behind when the object moves
    vec2 lifetime{1};     // seconds

    // ---- how they look

    Ref<Mesh> mesh;            // solid pieces that tumble; none: small pictures that face the camera
    vec2 size{0.1f};           // metres
    vec2 turn{0, 360};         // degrees
    vec2 spin{0};              // degrees a second
    float sizeAfar = 0;        // at least so many metres in each metre from the eye: for what has to be seen from afar
    float stretch = 0;         // drawn out along their way, by so many seconds of it
    std::vector<Color> tints;  // of which each has one
    // Over the life of each, in equal steps; they multiply size and tint.
    std::vector<float> sizes;
    std::vector<Color> colors;

    // ---- what it does, with all effects below

    // Begins anew; what already flies goes on.
    void Play();
    // No more appear; those that are there live on.
    void Stop();
    void StopAndClear();
    // Something appears or flies.
    bool IsPlaying() const;
    int GetAliveCount() const;
    // Seconds since it began, or began again; no more than the duration.
    float GetTime() const { return std::max(_time, 0.f); }

    // Its particles as triangles in the world, for somebody who looks from there. Holds until the next call.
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
    // What appears in the next `seconds`, which began `before` seconds ago.
    void Emit(float seconds, float before);
    void Add(float before);
    void AddPicture(const Particle& particle, const vec3& position, float size, ColorBytes color,
                    const DrawList::Eye& eye);
    void AddPiece(const Particle& particle, const vec3& position, float size, const Color& color);

    std::vector<Particle> _particles;
    bool _isEmitting = false;
    bool _isNew = false;  // has had no frame yet
    float _time = 0;      // below 0 during the delay
    size_t _nextBurst = 0;
    float _owed = 0;     // part of a particle
    vec3 _lastPlace{0};  // of the object
    Mesh _triangles;
};

}  // namespace engine
