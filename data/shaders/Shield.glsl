// A force field that is invisible until it is hit. Then the cells around that point light up.
VARYING vec4 light;
VARYING vec3 place;
VARYING vec4 struck; // the point on a unit sphere, and the brightness
VARYING float edge; // 1 where the surface is seen edge-on

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
uniform vec4 slots[SLOT_ROWS];

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 x = slots[slot];
    vec4 y = slots[slot + 1];
    vec4 z = slots[slot + 2];
    vec4 point = vec4(vertex, 1.0);
    vec3 at = vec3(dot(x, point), dot(y, point), dot(z, point));
    vec3 facing = placedNormal(x.xyz, y.xyz, z.xyz, normal.xyz);
    vec4 look = slots[slot + 3];
    light = look;
    vec4 hit = slots[slot + 4];
    struck = vec4(hit.xyz * 2.0 - 1.0, hit.w);
    edge = 1.0 - abs(dot(facing, normalize(EYE - at)));
    place = vertex;
    gl_Position = toScreen(at);
}
#else
void main()
{
    // Three crossing waves form the cells.
    vec3 waves = cos(vec3(dot(place, vec3(17.0, 9.0, 0.0)), dot(place, vec3(-9.0, 4.0, 17.0)), dot(place, vec3(-8.0, -13.0, -17.0))));
    float cell = smoothstep(-0.4, -1.1, waves.x + waves.y + waves.z);
    float near = dot(struck.xyz, struck.xyz) < 0.1 ? 0.5 : smoothstep(0.55, 1.0, dot(normalize(place), struck.xyz));
    float shown = light.a * struck.w * near * (0.12 + edge * edge * 0.5 + cell * 0.7);
    RESULT = vec4(light.rgb * shown, shown * (1.0 - COVERAGE));
}
#endif
