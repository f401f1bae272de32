// Particles, lines, trails, labels in the world: coloured corners times a picture, as they are.
VARYING vec4 tint;
VARYING vec2 uv;

#ifdef VERTEX
ATTRIBUTE vec3 vertex;
ATTRIBUTE vec4 colour;
ATTRIBUTE vec2 uv0;

void main()
{
    tint = vec4(colour.rgb, colour.a * (1.0 - fog(vertex)));
    uv = uv0;
    gl_Position = toScreen(vertex);
}
#else
uniform sampler2D picture0;

void main()
{
    vec4 colour = tint * TEXTURE(picture0, uv);
#ifdef ADDED
    RESULT = vec4(colour.rgb * colour.a, colour.a * (1.0 - COVERAGE));
#else
    RESULT = colour;
#endif
}
#endif
