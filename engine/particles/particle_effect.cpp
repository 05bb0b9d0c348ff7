/*
 * Simulates particles and rebuilds their triangles for the eye that looks at them. Begin resets
 * the time; OnLateUpdate then moves the living particles, removes the expired ones and lets Emit
 * add new ones. Emit works out how long ago each new particle was due, and Add flies it on from
 * that moment, so that a long frame doesn't bunch them together. Collect passes on one mesh with
 * all particles, in world space. Whether positions are stored in the world or relative to the
 * object depends on inWorld, which moving, bounds and drawing take into account.
 */
#include "engine/particles/particle_effect.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace engine {

void ParticleBurst::Describe(Fields<ParticleBurst>& fields) { FIELDS(time, count); }

REGISTER(ParticleEffect)
void ParticleEffect::Describe(Fields<ParticleEffect>& fields) {
    FIELDS(playsAtOnce, loops, delay, duration, rate, bursts, limit, way, shape, area, angle, speed, gravity, drag);
    FIELDS(inWorld, lifetime, mesh, size, turn, spin, sizeAfar, stretch, tints, sizes, colors);
}

namespace {

float Between(const vec2& range) { return Random::Current().looks.Range(range.x, range.y); }

// A list of values over 0..1 in equal steps; `none` where it is empty.
template <class V>
V At(const std::vector<V>& values, float t, const V& none) {
    if (values.empty()) return none;
    // With the values 1, 3, 0 and t = 0.75, place is 1.5, halfway between 3 and 0, which gives
    // 1.5. At t = 1 the index is the last one, and both ends of the Lerp are that value.
    const float place = Clamp01(t) * float(values.size() - 1);
    const size_t index = std::min(size_t(place), values.size() - 1);
    return Lerp(values[index], values[std::min(index + 1, values.size() - 1)], place - float(index));
}

// A direction that strays from forward by at most so many degrees, all of that cap alike.
vec3 StrayFromForward(float degrees) {
    // The area of a spherical cap grows evenly with its height, so an even draw of the height
    // spreads the directions evenly. 90 degrees draws from 0 to 1, and 180 from -1 to 1, the whole
    // sphere. Beyond 180 the cosine would rise again, hence the limit.
    const float height = Between({std::cos(glm::radians(std::min(degrees, 180.f))), 1});
    const float around = Between({0, 2 * glm::pi<float>()});
    const float side = std::sqrt(std::max(1 - height * height, 0.f));
    return {side * std::cos(around), side * std::sin(around), height};
}

template <class Call>
void ForAll(const SceneObject& object, const Call& call) {
    for (ParticleEffect* effect : object.GetComponentsInChildren<ParticleEffect>()) call(*effect);
}

}  // namespace

// ---- playing

void ParticleEffect::Play() {
    ForAll(GetObject(), [](ParticleEffect& effect) { effect.Begin(); });
}
void ParticleEffect::Stop() {
    ForAll(GetObject(), [](ParticleEffect& effect) { effect._isEmitting = false; });
}
void ParticleEffect::StopAndClear() {
    ForAll(GetObject(), [](ParticleEffect& effect) { effect.End(); });
}
bool ParticleEffect::IsPlaying() const {
    bool isPlaying = false;
    ForAll(GetObject(),
           [&](const ParticleEffect& effect) { isPlaying |= effect._isEmitting || !effect._particles.empty(); });
    return isPlaying;
}
int ParticleEffect::GetAliveCount() const {
    int count = 0;
    ForAll(GetObject(), [&](const ParticleEffect& effect) { count += int(effect._particles.size()); });
    return count;
}

void ParticleEffect::Begin() {
    if (!IsActiveAndEnabled()) return;
    _isEmitting = _isNew = true;
    // Time starts below 0 by the delay, and the rate adds nothing until it has passed 0.
    _time = -delay;
    _nextBurst = 0;
    _owed = 0;
}
void ParticleEffect::End() {
    _isEmitting = false;
    _particles.clear();
}

void ParticleEffect::OnEnable() {
    Renderer::OnEnable();
    if (playsAtOnce) Begin();
}
void ParticleEffect::OnDisable() {
    End();
    Renderer::OnDisable();
}

// ---- flying

void ParticleEffect::OnLateUpdate() {
    if (!_isEmitting && _particles.empty()) return;
    const float delta = Clock::Current().GetDelta();
    // Old particles move before new ones appear, because Add has already brought a new one up to
    // the present.
    for (Particle& particle : _particles) Move(particle, delta);
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });

    const vec3 place = GetTransform().GetPosition();
    // While nothing flew, _lastPlace wasn't kept up to date; particles in the world would be
    // strewn along the way from there.
    if (_isNew) _lastPlace = place;
    float left = _isNew ? 0 : delta;  // what begins now is first seen as it begins
    _isNew = false;
    do {
        if (!_isEmitting) break;
        // With a length of 0, a looping effect would never use up the time that is left.
        const float length = std::max(duration, 0.01f);
        // A frame can cross the end of a round. With duration 1, _time 0.9 and a frame of 0.3
        // seconds, the first pass emits for 0.1 and the next, from time 0, for the other 0.2. The
        // delay isn't repeated.
        const float seconds = std::min(left, length - _time);
        Emit(seconds, left);
        left -= seconds;
        if (_time < length) continue;
        _isEmitting = loops;
        if (loops) _time = 0;
        _nextBurst = 0;
    } while (left > 0);
    _lastPlace = place;
}

void ParticleEffect::Move(Particle& particle, float seconds) const {
    particle.age += seconds;
    particle.angle += particle.spin * seconds;
    // The exponential makes two short steps slow a particle as much as one long step.
    particle.velocity *= std::exp(-drag * seconds);
    // Velocities in the world already carry the object's scale, so gravity must too. Otherwise the
    // matrix adds it when the particle is drawn.
    particle.velocity.y -= gravity * seconds * (inWorld ? GetTransform().GetScale().x : 1);
    particle.position += particle.velocity * seconds;
}

void ParticleEffect::Emit(float seconds, float before) {
    const float start = _time;
    _time += seconds;
    // The loop stops at the first burst still ahead, so a burst listed out of order would hold up
    // or miss its time.
    for (; _nextBurst < bursts.size() && bursts[_nextBurst].time <= _time; ++_nextBurst) {
        const ParticleBurst& burst = bursts[_nextBurst];
        const int count = Random::Current().looks.Range(int(burst.count.x), int(burst.count.y) + 1);
        for (int i = 0; i < count; ++i) Add(before - std::max(burst.time - start, 0.f));
    }
    if (rate <= 0 || _time <= 0) return;
    const float emitting = std::min(seconds, _time);
    before -= seconds - emitting;
    // Here `before - emitting` is the age of the span's end. With a rate of 10, nothing owed and a
    // span of 0.25 seconds that ends now, _owed becomes 2.5: the particles are 0.15 and 0.05
    // seconds old, and 0.5 is carried over. Particles refused by the limit are used up too, so
    // none pile up.
    for (_owed += rate * emitting; _owed >= 1; --_owed) Add(before - emitting + (_owed - 1) / rate);
}

void ParticleEffect::Add(float before) {
    if (int(_particles.size()) >= limit) return;
    RandomStream& random = Random::Current().looks;
    Particle particle;
    quat facing = LookRotation(way);
    if (shape == Shape::Disc) {
        particle.position = facing * (vec3(random.InsideUnitCircle(), 0) * area * 0.5f);
    } else if (shape == Shape::Ball) {
        const vec3 place = random.InsideUnitSphere();
        particle.position = place * area * 0.5f;
        facing = LookRotation(place);
    } else {
        particle.position = vec3(Between({-1, 1}), Between({-1, 1}), Between({-1, 1})) * area * 0.5f;
    }
    particle.velocity = facing * StrayFromForward(angle) * Between(speed);
    particle.axis = random.OnUnitSphere();
    particle.angle = Between(turn);
    particle.spin = Between(spin) * (random.Range(0, 2) ? 1 : -1);
    particle.size = Between(size);
    particle.age = 0;
    particle.lifetime = Between(lifetime);
    particle.tint = tints.empty() ? Color::White : random.Pick(tints);
    if (inWorld) {
        const mat4& matrix = GetTransform().GetMatrix();
        const float delta = Clock::Current().GetDelta();
        // Puts the particle where the object was when it was due. If the object went from x = 0 to
        // 4 in this frame, a particle due half a frame ago is moved back by 2. A delta of 0 must
        // not divide.
        const vec3 lag = delta > 0 ? (_lastPlace - GetTransform().GetPosition()) * Clamp01(before / delta) : vec3(0);
        particle.position = vec3(matrix * vec4(particle.position, 1)) + lag;
        particle.velocity = vec3(matrix * vec4(particle.velocity, 0));
    }
    Move(particle, std::max(before, 0.f));
    // Only particles younger than their lifetime are kept. This also rules out a lifetime of 0, by
    // which GetTriangles would divide.
    if (particle.age < particle.lifetime) _particles.push_back(particle);
}

// ---- drawing

Bounds ParticleEffect::GetBounds() const {
    if (_particles.empty()) return Bounds::Around(GetTransform().GetPosition(), vec3(0));
    Bounds bounds;
    float largest = 0, fastest = 0;
    for (const Particle& particle : _particles) {
        bounds.Include(particle.position);
        largest = std::max(largest, particle.size);
        // Squares rank like the speeds themselves, so a single root at the end is enough.
        fastest = std::max(fastest, glm::dot(particle.velocity, particle.velocity));
    }
    float growth = 1;
    for (const float value : sizes) growth = std::max(growth, value);
    const float reach = largest * growth + stretch * std::sqrt(fastest);
    if (!inWorld) bounds = bounds.Transformed(GetTransform().GetMatrix());
    const vec3 margin(reach * GetTransform().GetScale().x);
    return {bounds.min - margin, bounds.max + margin};
}

Mesh& ParticleEffect::GetTriangles(const DrawList::Eye& eye) {
    _triangles.Edit().Clear();
    const mat4& matrix = GetTransform().GetMatrix();
    const float scale = GetTransform().GetScale().x;
    for (const Particle& particle : _particles) {
        const float t = particle.age / particle.lifetime;
        const vec3 position = inWorld ? particle.position : vec3(matrix * vec4(particle.position, 1));
        // With sizeAfar 0.01, a particle 50 metres away is at least 0.5 metres wide. The sizes
        // multiply this afterwards, so it can still shrink to nothing.
        const float least = sizeAfar * glm::distance(position, eye.position);
        const float size = std::max(particle.size * scale, least) * At(sizes, t, 1.f);
        const Color color = particle.tint * At(colors, t, Color::White);
        if (mesh)
            AddPiece(particle, position, size, color);
        else
            AddPicture(particle, position, size, color, eye);
    }
    return _triangles;
}

void ParticleEffect::AddPicture(const Particle& particle, const vec3& position, float size, ColorBytes color,
                                const DrawList::Eye& eye) {
    vec3 right = eye.right, up = eye.up;
    float length = size;
    if (stretch > 0) {
        const vec3 way = inWorld ? particle.velocity : GetTransform().DirectionToWorld(particle.velocity);
        // The side is square to both the flight and the line of sight, which turns the stretched
        // picture towards the eye. A particle that rests or flies straight along that line has no
        // such side and stays an upright square.
        const vec3 side = Normalize(glm::cross(way, position - eye.position));
        if (side != vec3(0)) {
            right = side;
            up = Normalize(way);
            length += glm::length(way) * stretch;
        }
    } else if (particle.angle != 0) {
        const float c = std::cos(glm::radians(particle.angle)), s = std::sin(glm::radians(particle.angle));
        right = eye.right * c + eye.up * s;
        up = eye.up * c - eye.right * s;
    }
    MeshData& data = _triangles.Edit();
    const uint32_t first = uint32_t(data.positions.size());
    for (const vec2 corner : {vec2(-1, -1), vec2(-1, 1), vec2(1, 1), vec2(1, -1)}) {
        data.positions.push_back(position + right * (corner.x * size / 2) + up * (corner.y * length / 2));
        data.normals.push_back(right * corner.x + up * corner.y);
        data.uv.push_back(corner * 0.5f + 0.5f);
        data.colors.push_back(color);
    }
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) data.submeshes[0].push_back(first + corner);
}

void ParticleEffect::AddPiece(const Particle& particle, const vec3& position, float size, const Color& color) {
    const MeshData& piece = mesh->GetData();
    const quat turn = AngleAxis(particle.angle, particle.axis);
    MeshData& data = _triangles.Edit();
    const uint32_t first = uint32_t(data.positions.size());
    // The mesh needs a normal for each position and at least one submesh, of which the first is
    // used; its colors may be missing.
    for (size_t i = 0; i < piece.positions.size(); ++i) {
        data.positions.push_back(position + turn * piece.positions[i] * size);
        data.normals.push_back(turn * piece.normals[i]);
        data.colors.push_back(piece.colors.empty() ? color : Color(piece.colors[i]) * color);
    }
    for (const uint32_t corner : piece.submeshes[0]) data.submeshes[0].push_back(first + corner);
}

void ParticleEffect::Collect(DrawList& list) {
    // The vertices are already in the world, so the object's own matrix would move them twice.
    static const mat4 inPlace(1);
    if (!_particles.empty()) list.Add(*this, GetTriangles(list.GetEye()), inPlace, GetBounds().Center());
}

}  // namespace engine
