// Spreads a picture along one direction, perhaps on top of another one.
VARYING vec2 uv;
uniform vec4 extra0; // a step, sign of y

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
void main()
{
    uv = vec2(vertex.x, -vertex.y) * 0.5 + 0.5;
    gl_Position = vec4(vertex.x, vertex.y * extra0.z, 0.0, 1.0);
}
#else
uniform sampler2D picture0;
#ifdef PLUS
uniform sampler2D picture1;
#endif
void main()
{
    vec2 pixel = extra0.xy;
    vec3 sum = TEXTURE(picture0, uv).rgb * 0.2270;
    sum += (TEXTURE(picture0, uv + pixel * 1.3846).rgb + TEXTURE(picture0, uv - pixel * 1.3846).rgb) * 0.3162;
    sum += (TEXTURE(picture0, uv + pixel * 3.2308).rgb + TEXTURE(picture0, uv - pixel * 3.2308).rgb) * 0.0703;
#ifdef PLUS
    sum += TEXTURE(picture1, uv).rgb;
#endif
    RESULT = vec4(sum, 1.0);
}
#endif
