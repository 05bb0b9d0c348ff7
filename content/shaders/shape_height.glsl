// A shape's grid tells its height: red is the material that is left, and a dig lowers alpha below it.
float HeightAt(sampler2D grid, vec2 at) {
    vec4 cell = textureLod(grid, at, 0.0);
    return clamp(min(cell.r, cell.a) - 0.5, 0.0, 1.0) * 2.0;
}
