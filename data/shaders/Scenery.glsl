// Large surfaces of the arena: metal, paint, light strips. Light is calculated per fragment. On slow devices it is calculated per vertex, without reflections of the sun.
#ifdef CORNERS
VARYING vec4 shown;
#else
VARYING vec4 place; // and the sharpness of highlights
VARYING vec4 facing; // and smoothness
VARYING vec4 paint; // and metalness, or alpha if transparent
VARYING vec3 shine;
#ifdef SHADOWS
VARYING vec3 shade;
#endif
#endif
#ifdef PICTURE
VARYING vec2 uv;
#endif

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 normal;
ATTRIBUTE vec4 colour;
// For each object: three rows of its matrix, its paint, and its own light with smoothness.
uniform vec4 slots[SLOT_ROWS];
#ifdef PICTURE
ATTRIBUTE vec2 uv0;
uniform vec4 extra0; // scale and offset of the texture
#endif

void main()
{
    int slot = int(normal.w * 255.0 + 0.5) * 5;
    vec4 x = slots[slot];
    vec4 y = slots[slot + 1];
    vec4 z = slots[slot + 2];
    vec4 point = vec4(vertex, 1.0);
    float smoothness = slots[slot + 4].a;
#ifdef CORNERS
    vec3 at = vec3(dot(x, point), dot(y, point), dot(z, point));
    vec3 facing = placedNormal(x.xyz, y.xyz, z.xyz, normal.xyz);
    vec4 paint = slots[slot + 3];
    vec3 base = paint.rgb * colour.rgb;
    base *= base;
    vec3 around = skyLight(facing) + SUN * max(dot(facing, TO_SUN), 0.0);
#ifdef LAMPS
    around += lampLight(at, facing);
#endif
#ifdef MIXED
    vec3 light = base * around;
#else
    vec3 light = base * around * (1.0 - 0.85 * paint.a);
#endif
    vec3 toEye = normalize(EYE - at);
    vec3 mirror = mix(vec3(0.04), base, paint.a);
    light += mirror * skyLight(reflect(-toEye, facing)) * (0.4 + smoothness) + slots[slot + 4].rgb;
    light = mix(light, FOG, fog(at));
#ifdef PICTURE
    // The fragments multiply this colour by the texture. In the sun, a white surface would already be cut off at white here, so this is the colour for a texture of the usual brightness.
    const float usual = 0.6;
    shown = vec4(develop(light * usual * usual) / usual, 1.0);
#else
    shown = vec4(develop(light), 1.0);
#endif
#ifdef MIXED
    shown.a = paint.a;
#endif
#else
    place = vec4(dot(x, point), dot(y, point), dot(z, point), exp2(smoothness * 8.0 + 2.0));
    facing = vec4(placedNormal(x.xyz, y.xyz, z.xyz, normal.xyz), smoothness);
    paint = slots[slot + 3];
    paint.rgb *= colour.rgb;
    shine = slots[slot + 4].rgb;
#ifdef SHADOWS
    shade = toShadow(place.xyz + facing.xyz * 0.15);
#endif
    passOn();
    vec3 at = place.xyz;
#endif
#ifdef PICTURE
    uv = uv0 * extra0.xy + extra0.zw;
#endif
    gl_Position = toScreen(at);
}
#else
#ifdef PICTURE
uniform sampler2D picture0;
#endif

#ifdef CORNERS
void main()
{
    RESULT = shown;
#ifdef PICTURE
    // As with voxels, an alpha below 1 in the texture means glow.
    vec4 body = TEXTURE(picture0, uv);
    RESULT.rgb = body.rgb * (RESULT.rgb + 1.0 - body.a);
#endif
}
#else
void main()
{
    vec4 body = paint;
#ifdef PICTURE
    vec4 shown = TEXTURE(picture0, uv);
    body.rgb *= shown.rgb;
#endif
    vec3 base = body.rgb * body.rgb;
    float smoothness = facing.a;
    vec3 normal = facing.xyz;
    vec3 toEye = EYE - place.xyz;
    float square = dot(toEye, toEye);
    float shorter = inversesqrt(square);
    toEye *= shorter;
    float clear = 1.0 - fogAt(square * shorter);
#ifdef SHADOWS
    float sun = 1.0 - SHADOW_STRENGTH * shadowAt(shade);
#else
    const float sun = 1.0;
#endif

#ifdef MIXED
    vec3 diffuse = base;
    vec3 mirror = vec3(0.04);
#else
    vec3 diffuse = base * (1.0 - 0.85 * paint.a);
    vec3 mirror = mix(vec3(0.04), base, paint.a);
#endif
    float grazing = 1.0 - max(dot(normal, toEye), 0.0);
    grazing *= grazing;
    mirror += (1.0 - mirror) * (grazing * grazing * smoothness * 0.6);

    vec3 light = diffuse * (skyLight(normal) + SUN * (sun * max(dot(normal, TO_SUN), 0.0)));
    vec3 mirrored = reflect(-toEye, normal);
    float spot = exp2((dot(mirrored, TO_SUN) - 1.0) * place.w * 0.36) * (place.w * 0.06 + 0.2);
    light += mirror * (skyLight(mirrored) * (0.4 + smoothness) + SUN * (sun * spot));
#ifdef LAMPS
    vec3 lampsLight = lampLight(place.xyz, normal);
#ifdef CASTING
    lampsLight += FIRST_LIGHT(place.xyz, normal) * litByLamp(BEFORE_FIRST(place.xyz, normal), 0.0);
    lampsLight += SECOND_LIGHT(place.xyz, normal) * litByLamp(BEFORE_SECOND(place.xyz, normal), 2.0);
#endif
    light += (diffuse + mirror * 0.5) * lampsLight;
#endif
#ifdef PICTURE
    // As with voxels, an alpha below 1 in the texture means glow.
    vec3 emitted = (shine + (1.0 - shown.a) * 1.6) * base;
#else
    vec3 emitted = shine;
#endif
    light += emitted;
    RESULT.rgb = develop(mix(FOG, light, clear));
#ifdef MIXED
    RESULT.a = body.a;
#else
    RESULT.a = max(clamp(max(emitted.r, max(emitted.g, emitted.b)), 0.0, 1.0) * clear, COVERAGE);
#endif
}
#endif
#endif
