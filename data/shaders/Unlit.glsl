// Particles, lines, trails, labels and screens in the world: vertex colours times a texture, without lighting.
VARYING vec4 tint;
VARYING vec2 uv;

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 colour;
ATTRIBUTE vec2 uv0;
#ifdef PLACED
ATTRIBUTE vec4 normal;
uniform vec4 slots[SLOT_ROWS];
#endif
uniform vec4 extra0; // for meshes: scale and offset of the texture; otherwise the material's colour

void main()
{
#ifdef PLACED
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 point = vec4(vertex, 1.0);
    vec3 at = vec3(dot(slots[slot], point), dot(slots[slot + 1], point), dot(slots[slot + 2], point));
    tint = colour * slots[slot + 3];
    uv = uv0 * extra0.xy + extra0.zw;
#else
    vec3 at = vertex;
    tint = colour * extra0;
    uv = uv0;
#endif
#if !defined(MIXED) && !defined(ADDED)
    tint.a = 1.0;
#endif
    tint.a *= 1.0 - fog(at);
    gl_Position = toScreen(at);
}
#else
uniform sampler2D picture0;

void main()
{
    vec4 colour = tint * TEXTURE(picture0, uv);
#ifdef MIXED
    RESULT = colour;
#else
#ifdef ADDED
    RESULT = vec4(colour.rgb * colour.a, colour.a * (1.0 - COVERAGE));
#else
    RESULT = vec4(mix(develop(FOG), colour.rgb, tint.a), COVERAGE);
#endif
#endif
}
#endif
