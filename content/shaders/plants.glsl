// How plants and flags move. _WIND_INFLUENCE lets the wind of a WeatherController move a mesh. _INTERACTABLE bends a
// ShaderInteractionSubject away from a ShaderInteractionObject, and with _SQUASHING presses it down instead.
//
// A mesh's second uv says how far each vertex leans (x) and trembles (y). With a _Pivot, which a ShaderInteractionSubject
// sets, a vertex leans by its height above that instead.
#ifdef VERTEX
uniform vec4 _wind_dir;     // xyz: where it blows to, w: metres a second
uniform vec4 _wind_swing;   // how much and how fast it stutters, how fast and how far trees sway
uniform vec4 _wind_wiggle;  // how far branches move, how far and how fast leaves tremble
uniform vec4 _Pivot;        // xyz: the plant's foot, w: its height

uniform sampler2D _InteractionVectorField;  // = black
uniform vec4 _InteractionPosition;          // w: radius

vec3 Wind(vec3 world, float lean, float tremble) {
    // Gusts travel over the land, so that neighbours move alike but not together.
    float along = dot(world.xz, _wind_dir.xz), across = dot(world.xz, vec2(-_wind_dir.z, _wind_dir.x));
    float phase = _Time.x * _wind_swing.z * 1.3 - along / max(_wind_dir.w, 0.5) + sin(across * 0.13) * 1.5;
    float gust = 0.35 + 0.5 * sin(phase) + _wind_swing.x * sin(phase * 2.0 + _Time.x * _wind_swing.y * 6.0);
    vec3 move = vec3(_wind_dir.x, 0.0, _wind_dir.z) * (gust * _wind_swing.w * lean);

    float quick = _Time.x * _wind_wiggle.z * 2.5, spot = world.x + world.z;
    vec3 ripple = sin(vec3(spot * 2.6 + world.y * 0.9, spot * 2.1, spot * 2.9 + world.y * 0.7) - quick * vec3(1.0, 0.8, 1.1));
    move += ripple * vec3(1.0, 0.45, 1.0) * (_wind_wiggle.y * tremble);
    return move + sin(world.yzx * 0.8 + quick * 0.4) * (_wind_wiggle.x * min(lean * 4.0, 1.0));
}

// The field holds the direction away from its middle in red and green, and its strength in blue.
vec3 FieldAt(vec3 place) {
    vec2 at = (place.xz - _InteractionPosition.xz) / (2.0 * max(_InteractionPosition.w, 1e-3)) + 0.5;
    vec3 field = textureLod(_InteractionVectorField, at, 0.0).rgb;
    return vec3(field.rg * 2.0 - 1.0, 1.0) * field.b;
}

// A pushed plant bends as a whole. A squashed one is flat only where the field is, so it may be a whole lawn.
vec3 Interaction(vec3 world, float share) {
#ifdef _SQUASHING
    return FieldAt(world).xzy * vec3(0.5, -0.88, 0.5) * (world.y - _Pivot.y);
#else
    return FieldAt(_Pivot.xyz).xzy * vec3(0.9, -0.4, 0.9) * (share * share * _Pivot.w);
#endif
}

vec3 MovePlant(vec3 world) {
    float share = _Pivot.w > 0.0 ? clamp((world.y - _Pivot.y) / _Pivot.w, 0.0, 2.0) : 0.0;
    vec3 move = vec3(0.0);
#ifdef _WIND_INFLUENCE
    move += Wind(world, _Pivot.w > 0.0 ? share * share * min(_Pivot.w * 0.2, 1.0) : _uv2.x, _uv2.y);
#endif
#ifdef _INTERACTABLE
    move += Interaction(world, share);
#endif
    return world + move;
}
#endif
