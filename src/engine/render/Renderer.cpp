#include "engine/render/Renderer.h"
#include "engine/input/Window.h"
#include "engine/render/Batches.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Environment.h"
#include "engine/render/LampShadows.h"
#include "engine/render/Light.h"
#include "engine/render/Loose.h"
#include "engine/render/Occluder.h"
#include "engine/render/Screen.h"
#include <chrono>
#include <cstring>

namespace tarnwick
{

namespace
{
/// The distance that shadows reach from the centre of the area they cover, and the resolution of the shadow map.
constexpr float shadowReach = 50;
constexpr int shadowSize = 1792;
/// The shadow map of the two lamps, as Common.glsl reads it. It has three faces across and four down, each with this
/// many pixels. Each lamp uses one half. A lamp that shines in all directions needs six faces. A beam uses the place of
/// four, if the cosine of half its cone is above `widestBeam`.
constexpr int lampFace = 384;
constexpr float widestBeam = 0.5f;
/// The distance from a lamp at which its shadows begin, as a fraction of its range.
constexpr float lampNear = 1.0f / 256;

double secondsSince(std::chrono::steady_clock::time_point start)
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Converts a colour from screen values to linear light, which can be added up.
Colour light(const Colour& colour, float intensity = 1)
{
    return {colour.R * colour.R * intensity, colour.G * colour.G * intensity, colour.B * colour.B * intensity};
}

/// The values that everything drawn for one camera shares: scene0 and the following ones in shaders. Common.glsl uses
/// the same names.
struct SceneVectors
{
    SceneVectors() = default;
    /// For a view without lighting.
    explicit SceneVectors(const Sight& sight) : Eye(sight.Eye) { std::copy_n(sight.Rows, 16, ToScreen); }
    std::vector<float> Numbers() const
    {
        std::vector<float> numbers(sizeof(SceneVectors) / sizeof(float));
        std::memcpy(numbers.data(), this, sizeof(SceneVectors));
        return numbers;
    }

    float ToScreen[16] = {};
    Vector3 Eye;
    float Unused4 = 1;
    Vector3 ToSun = Vector3::Up();
    float ShadowStrength = 0;
    Vector3 Sun;
    float ShadowTexel = 1.0f / shadowSize;
    Vector3 SkyAbove;
    float Exposure = 1.35f;
    Vector3 SkyAround;
    float Unused8 = 0;
    Vector3 SkyBelow;
    float Unused9 = 0;
    Vector3 Fog;
    float Unused10 = 0;
    float FogStart = 1e6f, FogSlope = 0, FogDensity = 0;
    float Coverage = 0;
    float ToShadow[12] = {};
};
static_assert(sizeof(SceneVectors) == 15 * 4 * sizeof(float));

/// One of the lamps in Common.glsl.
struct LampVectors
{
    Vector3 Position;
    float PerRange = 1;
    Vector3 Light;
    /// How quickly a cone gets brighter from its edge inwards.
    float Edge = 8;
    Vector3 Way;
    /// Of half the cone's angle. Below -1, the lamp shines in all directions.
    float Cosine = -2;
};
static_assert(sizeof(LampVectors) == 3 * 4 * sizeof(float));

/// How a lamp casts shadows, if it does.
struct CastingVectors
{
    Vector3 Across;
    /// How far from a surface its shadow is looked up, per unit of distance between surface and lamp.
    float Spread = 0;
    Vector3 Along;
    float Unused = 0;
    Vector3 Ahead;
    /// The strength of the shadow. Negative for a beam.
    float Strength = 0;
};
static_assert(sizeof(CastingVectors) == 3 * 4 * sizeof(float));

/// Everything that shaders know about lamps. The first two may cast shadows.
struct NearLamps
{
    LampVectors Lamps[4];
    CastingVectors Casting[2];
};
static_assert(sizeof(NearLamps) == Batches::CastingRows * 4 * sizeof(float));

Vector3 rgb(const Colour& colour) { return {colour.R, colour.G, colour.B}; }

/// How the air in a sky with a sun scatters red, green and blue, and how much sunlight it lets through.
/// Shaders/Sky.glsl continues from these values.
struct Air
{
    Air(const Material& sky, const Light* sun)
    {
        const Colour tint = sky.Colour("_SkyTint", {0.5f, 0.5f, 0.5f});
        const float thickness = std::max(0.01f, sky.Number("_AtmosphereThickness", 1)),
                    height = sun ? std::max(0.0f, -sun->Forward().Y) : 1;
        Scatter = {0.07f * tint.R * 2, 0.16f * tint.G * 2, 0.38f * tint.B * 2};
        Thickness = thickness * 0.5f;
        const float way = -thickness * 0.6f / (height + 0.1f);
        const float strength = sun ? 2.4f : 0.1f;
        Sun = {std::exp(Scatter.R * way) * strength, std::exp(Scatter.G * way) * strength,
               std::exp(Scatter.B * way) * strength};
    }
    Colour Towards(float height) const
    {
        const float way = -Thickness / (height * 1.6f + 0.13f);
        return Colour(1 - std::exp(Scatter.R * way), 1 - std::exp(Scatter.G * way), 1 - std::exp(Scatter.B * way)) *
               Sun;
    }
    Colour Scatter, Sun;
    float Thickness;
};

struct SkyLight
{
    Colour Above, Around, Below;
};

SkyLight skyLight(const Environment* environment, const Light* sun)
{
    if (!environment)
        return {{0.20f, 0.22f, 0.26f}, {0.15f, 0.16f, 0.19f}, {0.09f, 0.09f, 0.10f}};
    const float times = environment->AmbientIntensity;
    const Material* sky = environment->Sky.get();
    if (!environment->AmbientFromSky || !sky)
    {
        Colour flat = light(environment->AmbientColour, times);
        return {flat * 1.15f, flat, flat * 0.7f};
    }
    if (sky->Shader == "SkyGradient")
    {
        float all = sky->Number("_Intensity", 1) * times;
        return {light(sky->Colour("_Color1"), all), light(sky->Colour("_Color2"), all),
                light(sky->Colour("_Color3"), all)};
    }
    if (sky->Shader == "SkySun")
    {
        float all = sky->Number("_Exposure", 1.3f) * times;
        const Air air(*sky, sun);
        return {air.Towards(0.8f) * all, air.Towards(0.25f) * all,
                light(sky->Colour("_GroundColor", {0.37f, 0.35f, 0.34f}), all)};
    }
    // A picture: uses its upper, middle and lower rows.
    Colour rows[3] = {{0.2f, 0.2f, 0.2f}, {0.2f, 0.2f, 0.2f}, {0.2f, 0.2f, 0.2f}};
    if (std::shared_ptr<Texture> picture = sky->Texture(); picture && !picture->IsTarget())
        for (int row = 0; row < 3; ++row)
        {
            Colour sum(0, 0, 0);
            for (int i = 0; i < 16; ++i)
                sum = sum + light(picture->Pixel(picture->Width() * i / 16, picture->Height() * (1 + row * 2) / 6),
                                  1.0f / 16);
            rows[row] = sum * (sky->Number("_Exposure", 1) * times);
        }
    return {rows[0], rows[1], rows[2]};
}
} // namespace

class Renderer::Drawing
{
public:
    Drawing(App& app, const RendererSettings& settings)
        : Owner(app), Graphics(app, settings), Solids(Graphics), Rest(Graphics)
    {
    }

    void Frame(int quality);
    std::shared_ptr<Texture> Picture();

    App& Owner;
    Gpu Graphics;
    Batches Solids;
    Loose Rest;
    OverlayFrame Interface;
    std::vector<Standing> Labels;
    Figures Last;
    /// Data that is drawn for one frame only is kept until something is added for the next frame.
    void Forget()
    {
        if (std::exchange(_isShown, false))
            Labels.clear(), Solids.ForgetCrowds();
    }

private:
    void makeSurfaces();
    void drawCameras(Surface& surface);
    void shadows(const Camera& camera, const Light& sun);
    void lampShadows(const Camera& camera);
    void cast(Sight& sight);
    void draw(Camera& camera, Surface& surface, bool coverage);
    void sky(const Camera& camera, const Matrix& at, float slope, float aspect);
    void glow();
    bool alters(const ColourGrading& grading);
    void finish(Surface& into);
    void interface(Surface& into);
    void complete(Surface& into);
    Batches::Lamps lampsNear(const Bounds& box, bool isScenery);

    QualityLevel _quality;
    std::unique_ptr<Surface> _scene, _bright[2], _wide, _shadowMap, _lampMap, _copy;
    SceneVectors _shared;
    float _toShadow[12] = {};
    LampShadows _casting;
    CastingVectors _casters[2];
    NearLamps _lamps;
    const Light* _sun = nullptr;
    bool _shadowed = false, _fine = false, _isShown = false;
    std::vector<Ref<Camera>> _onScreen;
    /// True if the cameras draw directly into the window, because their picture is not processed afterwards.
    bool _isDirect = false, _isGraded = false;
    Ref<Glow> _glow;
    Ref<ColourGrading> _grading;
    /// The last lookup texture that was checked, and whether it leaves colours unchanged.
    std::shared_ptr<Texture> _lookup;
    bool _isPlain = false;
    std::vector<uint32_t> _indices;
    std::unique_ptr<VertexStore> _flat;
};

namespace
{
/// Computes the rows of the matrix from world to clip space, for a left-handed camera.
void clipRows(const Matrix& at, bool parallel, float slopeX, float slopeY, float near, float far, float flip,
              float* rows)
{
    const Vector3 x = at.X.Unit(), y = at.Y.Unit(), z = at.Z.Unit();
    auto put = [&](int row, const Vector3& axis, float offset)
    {
        rows[row * 4] = axis.X, rows[row * 4 + 1] = axis.Y, rows[row * 4 + 2] = axis.Z,
                   rows[row * 4 + 3] = offset - Dot(axis, at.Origin);
    };
    put(0, x / slopeX, 0);
    put(1, y * (flip / slopeY), 0);
    if (parallel)
    {
        put(2, z * (2 / (far - near)), -(far + near) / (far - near));
        rows[12] = rows[13] = rows[14] = 0, rows[15] = 1;
    }
    else
    {
        put(2, z * ((far + near) / (far - near)), -2 * far * near / (far - near));
        put(3, z, 0);
    }
}
} // namespace

void Renderer::Drawing::makeSurfaces()
{
    const Surface& window = Graphics.Window();
    const bool fine = _quality.Edges == EdgeQuality::Fine;
    if (_scene && _scene->Width == window.Width && _scene->Height == window.Height && _fine == fine)
        return;
    _fine = fine;
    _scene = Graphics.MakeSurface(window.Width, window.Height, false, fine ? 4 : 0);
    for (std::unique_ptr<Surface>& bright : _bright)
        bright = Graphics.MakeSurface(std::max(1, window.Width / 4), std::max(1, window.Height / 4));
    _wide = Graphics.MakeSurface(std::max(1, window.Width / 16), std::max(1, window.Height / 16));
}

/// Returns the values of the lamps that light a box, for the shaders.
Batches::Lamps Renderer::Drawing::lampsNear(const Bounds& box, bool isScenery)
{
    const std::vector<Light*>& all = Owner.Kept<Shown>().Lights;
    struct Lamp
    {
        const Light* Source;
        float Worth;
    };
    // Of many lamps, those near the camera matter most; for blocks, those near their closest point. If distant blocks
    // had the lamps near the camera, their neighbours would often have others, and the edges between them would show.
    constexpr float largestBlock = 30;
    const Vector3 where = isScenery && box.Size().Length() < largestBlock ? box.ClosestPoint(_shared.Eye) : _shared.Eye;
    Lamp best[5] = {}; // the last one is the best of those that are left out
    int count = 0;
    for (const Light* lamp : all)
    {
        if (lamp->Kind == Light::Form::Sun || lamp->Intensity <= 0 || lamp->Range <= 0)
            continue;
        const float away = Distance(box.ClosestPoint(lamp->Position()), lamp->Position());
        float worth = lamp->WorthFrom(where) * (1 - away / lamp->Range);
        // Otherwise, the lamps on the walls would go out for a moment whenever two blades meet.
        if (lamp->IsBrief && box.Size().Length() > 4 * lamp->Range)
            worth *= 0.01f;
        if (worth <= 0)
            continue;
        ++count;
        for (Lamp next{lamp, worth}; Lamp & place : best)
            if (!place.Source || next.Worth > place.Worth)
                std::swap(place, next);
    }
    if (count == 0)
        return {};
    // Always in the same order, because pieces with equal values are drawn together.
    std::ranges::sort(std::span(best).first(4), std::greater(), &Lamp::Source);
    _lamps = {};
    size_t rows = Batches::LampRows;
    for (size_t i = 0; i < 2; ++i)
        if (const Light* caster = _casting.Casters()[i].Lamp; caster && _casters[i].Strength != 0)
            for (Lamp& lamp : std::span(best).first(4))
                if (lamp.Source == caster)
                {
                    std::swap(lamp, best[i]);
                    _lamps.Casting[i] = _casters[i];
                    rows = Batches::CastingRows;
                    break;
                }
    LampVectors* nearest = _lamps.Lamps;
    for (int i = 0; i < 4; ++i)
    {
        const Light* lamp = best[i].Source;
        if (!lamp)
            continue;
        // A lamp fades before another one replaces it. Otherwise, it would go out suddenly when the camera moves.
        const float lead = Clamp01(4 * (1 - best[4].Worth / best[i].Worth));
        nearest[i].Position = lamp->Self().Drawn().Origin;
        nearest[i].PerRange = 1 / lamp->Range;
        nearest[i].Light = rgb(light(lamp->Colour, lamp->Intensity * 1.5f * lead));
        nearest[i].Way = lamp->Forward();
        if (lamp->Kind == Light::Form::Spot)
        {
            nearest[i].Cosine = std::cos(lamp->HalfCone());
            // Even in a very narrow cone, the centre gets the full light.
            nearest[i].Edge = std::max(nearest[i].Edge, 1 / (1 - nearest[i].Cosine));
        }
    }
    return {reinterpret_cast<const float*>(&_lamps), rows * 4};
}

/// Draws everything that casts shadows into the current shadow map.
void Renderer::Drawing::cast(Sight& sight)
{
    sight.Shadow = true;
    _indices.clear();
    Solids.Look(sight, _indices);
    Graphics.SetIndices(_indices);
    Graphics.SceneValues = SceneVectors(sight).Numbers();
    for (const Batches::Share share : {Batches::Share::Large, Batches::Share::Small})
        Solids.Draw(sight, share);
}

void Renderer::Drawing::shadows(const Camera& camera, const Light& sun)
{
    if (!_shadowMap)
        _shadowMap = Graphics.MakeSurface(shadowSize, shadowSize, true);
    const Matrix& eye = camera.Self().Drawn();
    const Quaternion turn = sun.Rotation();
    const Vector3 right = turn * Vector3::Right(), up = turn * Vector3::Up(), along = turn * Vector3::Forward();
    // The map moves in steps of whole pixels, so that the edges of shadows do not flicker while the camera moves.
    Vector3 middle = eye.Origin + eye.Z.Unit() * (shadowReach * 0.7f);
    const float step = 2 * shadowReach / shadowSize;
    auto snapped = [&](const Vector3& axis) { return std::round(Dot(middle, axis) / step) * step; };
    Matrix at{right, up, along, right * snapped(right) + up * snapped(up) + along * Dot(middle, along)};

    Sight sight;
    constexpr float depth = 150;
    Graphics.Into(*_shadowMap);
    Graphics.Clear(nullptr, true);
    clipRows(at, true, shadowReach, shadowReach, -depth, depth, Graphics.FlipY(), sight.Rows);
    sight.Eye = at.Origin;
    sight.Way = along * -1;
    sight.Parallel = true;
    sight.Viewer = eye.Origin;
    cast(sight);
    // Converts from -1..1 to the map's own range, 0..1.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column)
            _toShadow[row * 4 + column] = sight.Rows[row * 4 + column] * 0.5f + (column == 3 ? 0.5f : 0.0f);
    _shadowed = true;
}

void Renderer::Drawing::lampShadows(const Camera& camera)
{
    std::ranges::fill(_casters, CastingVectors());
    Solids.LampsCast = _casting.AreWanted();
    if (!Solids.LampsCast)
        return _lampMap.reset();
    if (!_lampMap)
        _lampMap = Graphics.MakeSurface(3 * lampFace, 4 * lampFace, true);
    Graphics.Into(*_lampMap);
    Graphics.Clear(nullptr, true);
    for (size_t i = 0; i < 2; ++i)
    {
        const auto& [lamp, share] = _casting.Casters()[i];
        if (!lamp || share <= 0)
            continue;
        const Vector3 at = lamp->Self().Drawn().Origin;
        const float range = lamp->Range, strength = share * lamp->ShadowStrength, top = static_cast<float>(i) * 0.5f;
        // The map is upside down, so `along` points down where `across` points to the right.
        const auto drawFace =
            [&](const Vector3& across, const Vector3& along, const Vector3& ahead, float slope, const Rect& part)
        {
            constexpr float share = 0.99f; // the rest is for reading the neighbours of a pixel
            Sight sight;
            Graphics.Into(*_lampMap, part);
            clipRows({across, along, ahead, at}, false, slope / share, slope / share, range * lampNear, range, 1,
                     sight.Rows);
            sight.Eye = at;
            sight.Viewer = camera.Position();
            cast(sight);
        };
        if (lamp->Kind == Light::Form::Spot && std::cos(lamp->HalfCone()) > widestBeam)
        {
            const float slope = std::tan(lamp->HalfCone());
            const Quaternion turn = lamp->Rotation();
            const Vector3 across = turn * Vector3::Right(), along = turn * Vector3::Up() * -1, ahead = lamp->Forward();
            drawFace(across, along, ahead, slope, {0, top, 2 / 3.0f, 0.5f});
            // No matter how narrow the beam is, the map cannot represent smaller distances.
            const float spread = std::max(2 * slope / lampFace, 0.5f / (65536 * lampNear));
            _casters[i] = {across / (slope * range), spread, along / (slope * range), 0, ahead / range, -strength};
            continue;
        }
        for (int axis = 0; axis < 3; ++axis)
            for (const bool isForward : {false, true})
            {
                Vector3 across, along, ahead;
                across[(axis + 2) % 3] = ahead[axis] = isForward ? 1.0f : -1.0f, along[(axis + 1) % 3] = 1;
                Bounds lit = Bounds::Around(at, Vector3::One() * (2 * range));
                (isForward ? lit.Min : lit.Max)[axis] = at[axis];
                if (camera.Sees(lit))
                    drawFace(across, along, ahead, 1,
                             {static_cast<float>(axis) / 3, top + (isForward ? 0.25f : 0), 1 / 3.0f, 0.25f});
            }
        _casters[i] = {{1 / range, 0, 0}, 4.0f / lampFace, {0, 1 / range, 0}, 0, {0, 0, 1 / range}, strength};
    }
}

void Renderer::Drawing::sky(const Camera& camera, const Matrix& at, float slope, float aspect)
{
    const Environment* environment = Environment::Current();
    const Material* look = environment ? environment->Sky.get() : nullptr;
    if (camera.Behind != Camera::Backdrop::Sky || !look || camera.Orthographic)
        return;
    const Vector3 ahead = at.Z.Unit(), side = at.X.Unit() * (slope * aspect), up = at.Y.Unit() * slope;
    float values[28] = {ahead.X, ahead.Y, ahead.Z, Graphics.FlipY(), side.X, side.Y, side.Z, 0, up.X, up.Y, up.Z, 0};
    auto colour = [&](int row, const Colour& from)
    {
        const Colour linear = light(from);
        values[row * 4] = linear.R, values[row * 4 + 1] = linear.G, values[row * 4 + 2] = linear.B;
    };
    auto numbers = [&](float x, float y, float z, float w)
    { values[24] = x, values[25] = y, values[26] = z, values[27] = w; };
    std::string option = "GRADIENT";
    if (look->Shader == "SkySun")
    {
        option = "SUN_SKY";
        const Air air(*look, _sun);
        auto put = [&](int row, const Colour& from)
        { values[row * 4] = from.R, values[row * 4 + 1] = from.G, values[row * 4 + 2] = from.B; };
        put(3, air.Scatter);
        colour(4, look->Colour("_GroundColor", {0.37f, 0.35f, 0.34f}));
        put(5, air.Sun);
        const float size = std::max(0.005f, look->Number("_SunSize", 0.04f));
        numbers(0, 30 / (size * size) / std::max(1.0f, 11 - look->Number("_SunSizeConvergence", 5)), air.Thickness,
                look->Number("_Exposure", 1.3f));
    }
    else if (look->Shader == "SkyPicture")
    {
        option = "PICTURE";
        colour(3, look->Colour("_Tint"));
        numbers(0, 0, 0, look->Number("_Exposure", 1));
    }
    else
    {
        colour(3, look->Colour("_Color1"));
        colour(4, look->Colour("_Color2"));
        colour(5, look->Colour("_Color3"));
        numbers(look->Number("_Exponent1", 1), look->Number("_Exponent2", 1), look->Number("_Intensity", 1),
                look->Number("_Stars"));
        if (look->Number("_Stars") > 0 || look->Number("_Clouds") > 0)
        {
            option += " CLOUDS";
            const Colour clouds = light(look->Colour("_CloudColor"));
            values[7] = look->Number("_Clouds"), values[11] = look->Number("_AllAround");
            values[15] = clouds.R, values[19] = clouds.G, values[23] = clouds.B;
        }
    }
    Graphics.Use(Graphics.Shader("Sky", option), {.BothSides = true, .DepthWrite = false});
    Graphics.Set(Gpu::Extra, values, 7);
    if (option == "PICTURE")
        Graphics.Put(0, Graphics.Of(look->Texture()), Gpu::Sampling::Smooth); // smaller copies would leave a seam
    Graphics.DrawScreen();
}

void Renderer::Drawing::draw(Camera& camera, Surface& surface, bool coverage)
{
    const Matrix at = camera.Self().Drawn();
    const Rect part{camera.Viewport.X, 1 - camera.Viewport.Y - camera.Viewport.Height, camera.Viewport.Width,
                    camera.Viewport.Height};
    if (part.Width <= 0 || part.Height <= 0)
        return;
    Graphics.Into(surface, part);
    const Environment* environment = Environment::Current();
    const bool hasSky = environment && environment->Sky && camera.Behind == Camera::Backdrop::Sky;
    Colour behind = camera.Background;
    if (!coverage || hasSky)
        behind.A = coverage ? 1.0f : 0.0f;
    Graphics.Clear(camera.Behind == Camera::Backdrop::None ? nullptr : &behind, true);
    if (_isDirect && !coverage)
        Graphics.Paint(); // the painter threads have nothing else to do yet

    Sight sight;
    const float slope =
        camera.Orthographic ? camera.HalfHeight : std::tan(camera.FieldOfView * 0.5f * DegreesToRadians);
    const float aspect = camera.Aspect();
    clipRows(at, camera.Orthographic, slope * aspect, slope, camera.Near, camera.Far, Graphics.FlipY(), sight.Rows);
    sight.Eye = at.Origin;
    sight.Way = at.Z.Unit() * -1;
    sight.Parallel = camera.Orthographic;
    sight.Layers = camera.Layers;
    sight.Flares = FlareBatch::ShinesInto(camera);
    sight.Spares = _quality.Spares;
    sight.Point = 2 * slope / 720;
    if (!sight.Parallel)
        sight.Occluders = Owner.Kept<Shown>().Occluders;

    const SkyLight ambient = skyLight(environment, _sun);
    _shared = SceneVectors(sight);
    if (_sun)
    {
        _shared.ToSun = _sun->Forward() * -1;
        _shared.ShadowStrength = _sun->ShadowStrength;
        _shared.Sun = rgb(light(_sun->Colour, _sun->Intensity));
    }
    _shared.SkyAbove = rgb(ambient.Above);
    _shared.SkyAround = rgb(ambient.Around);
    _shared.SkyBelow = rgb(ambient.Below);
    if (environment && environment->FogEnabled)
    {
        _shared.Fog = rgb(light(environment->FogColour));
        _shared.FogStart = environment->FogStart;
        _shared.FogSlope = 1 / std::max(0.01f, environment->FogEnd - environment->FogStart);
        if (environment->FogMode == Environment::Thickening::Exponential)
            _shared.FogDensity = environment->FogDensity;
    }
    _shared.Coverage = coverage;
    std::copy_n(_toShadow, 12, _shared.ToShadow);

    Solids.Shadowed = _shadowed;
    Solids.SoftShadows = _quality.Shadows == ShadowQuality::Soft;
    _indices.clear();
    Shown& shown = Owner.Kept<Shown>();
    Solids.Look(sight, _indices, [this](const Bounds& box, bool isScenery) { return lampsNear(box, isScenery); });
    Rest.Look(sight, {at.X.Unit(), at.Y.Unit(), at.Z.Unit(), at.Origin}, camera.Orthographic ? 0.5f : slope, shown,
              Labels, _indices);
    Graphics.SetIndices(_indices);
    if (_shadowed)
        Graphics.Put(3, *_shadowMap, Gpu::Sampling::Shadow);
    if (Solids.LampsCast)
        Graphics.Put(2, *_lampMap, Gpu::Sampling::Shadow);
    Graphics.SceneValues = _shared.Numbers();
    if (!coverage)
        Solids.Prepare(sight);
    Solids.Draw(sight, Batches::Share::Large);
    sky(camera, at, slope, aspect);
    if (!coverage)
        Graphics.Paint();
    Solids.Draw(sight, Batches::Share::Small);
    Rest.DrawSolid();
    Solids.Draw(sight, Batches::Share::Transparent);
    Rest.DrawRest();
}

void Renderer::Drawing::glow()
{
    auto pass = [&](const char* shader, Surface& from, Surface& to, float x, float y, Surface* plus = nullptr)
    {
        Graphics.Into(to);
        Graphics.Use(Graphics.Shader(shader, plus ? "PLUS" : ""),
                     {.BothSides = true, .DepthTest = false, .DepthWrite = false});
        const float values[4] = {x / static_cast<float>(from.Width), y / static_cast<float>(from.Height),
                                 Graphics.FlipY(), 0};
        Graphics.Set(Gpu::Extra, values, 1);
        Graphics.Put(0, from, Gpu::Sampling::Smooth);
        if (plus)
            Graphics.Put(1, *plus, Gpu::Sampling::Smooth);
        Graphics.DrawScreen();
    };
    // Combines a narrow glow around objects with a wide one that fills the air. Each pass has to wait for the previous
    // one, so the last pass blurs both.
    pass("Bright", *_scene, *_bright[0], 1, 1);
    pass("Blur", *_bright[0], *_wide, 2.5f, 2.5f);
    pass("Blur", *_bright[0], *_bright[1], 1.4f, 1.4f, _wide.get());
}

/// Returns true if the grading changes any colours. Most levels keep their colours, and the lookup takes half of the
/// last pass. The first call always returns true, so that the shader is compiled then and not in the middle of a fight.
bool Renderer::Drawing::alters(const ColourGrading& grading)
{
    const bool isFirst = !_lookup;
    if (_lookup != grading.Lookup)
    {
        _lookup = grading.Lookup;
        const int slices = _lookup->Height(), width = _lookup->Width();
        const auto differs = [&](uint8_t colour, int step)
        { return std::abs(colour * (slices - 1) - step * 255) > slices; };
        _isPlain = !_lookup->IsTarget() && width == slices * slices;
        for (int y = 0; y < slices && _isPlain; ++y)
            for (int x = 0; x < width && _isPlain; ++x)
            {
                const Colour32 pixel = _lookup->Pixels()[static_cast<size_t>(y * width + x)];
                _isPlain = !differs(pixel.R, x % slices) && !differs(pixel.G, y) && !differs(pixel.B, x / slices);
            }
    }
    return isFirst || grading.Exposure != 1 || (!_isPlain && grading.Blend < 1);
}

void Renderer::Drawing::finish(Surface& into)
{
    Graphics.Into(into);
    std::string options;
    if (_quality.Edges == EdgeQuality::Smooth)
        options += " SMOOTH";
    if (_glow)
        options += " GLOW";
    if (_isGraded)
        options += " GRADED";
    Graphics.Use(Graphics.Shader("Finish", options), {.BothSides = true, .DepthTest = false, .DepthWrite = false});
    float values[12] = {1.0f / static_cast<float>(_scene->Width), 1.0f / static_cast<float>(_scene->Height),
                        Graphics.FlipY(), 0};
    if (_glow)
    {
        const Colour colour = _glow->Multiplier * _glow->Intensity;
        values[4] = colour.R, values[5] = colour.G, values[6] = colour.B;
        Graphics.Put(1, *_bright[1], Gpu::Sampling::Smooth);
    }
    if (_isGraded)
    {
        values[8] = _grading->Exposure, values[9] = 1 - _grading->Blend;
        values[10] = static_cast<float>(_grading->Lookup->Height());
        Graphics.Put(2, Graphics.Of(_grading->Lookup), Gpu::Sampling::Smooth);
    }
    Graphics.Set(Gpu::Extra, values, 3);
    Graphics.Put(0, *_scene, Gpu::Sampling::Smooth);
    Graphics.DrawScreen();
}

void Renderer::Drawing::interface(Surface& into)
{
    if (Interface.Commands.empty())
        return;
    Graphics.Into(into); // the last camera may have covered only a part of it
    if (!_flat)
        _flat = std::make_unique<VertexStore>(
            std::initializer_list<VertexStore::Part>{{Ogre::VET_FLOAT2, Ogre::VES_POSITION},
                                                     {Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES},
                                                     {Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE}},
            true);
    static_assert(sizeof(OverlayVertex) == 20);
    _flat->Reserve(Interface.Vertices.size());
    _flat->Write(0, Interface.Vertices.size(), Interface.Vertices.data(), true);
    Graphics.SetIndices(Interface.Indices);
    Graphics.Use(Graphics.Shader("Overlay"),
                 {.Blend = Material::Blending::Mixed, .BothSides = true, .DepthTest = false, .DepthWrite = false});
    const float flip = Graphics.FlipY();
    const float values[4] = {2.0f / static_cast<float>(into.Width), -2.0f * flip / static_cast<float>(into.Height), -1,
                             flip};
    Graphics.Set(Gpu::Extra, values, 1);
    for (const OverlayCommand& command : Interface.Commands)
    {
        const float left = std::max(0.0f, command.Clip.X), top = std::max(0.0f, command.Clip.Y);
        const Rect clip{left, top, std::min(command.Clip.X + command.Clip.Width, static_cast<float>(into.Width)) - left,
                        std::min(command.Clip.Y + command.Clip.Height, static_cast<float>(into.Height)) - top};
        if (clip.Width < 1 || clip.Height < 1)
            continue;
        Graphics.Clip(&clip);
        Graphics.Put(0, command.Picture);
        Graphics.Draw(*_flat, command.FirstIndex, command.IndexCount);
    }
    Graphics.Clip(nullptr);
}

/// The last steps of each frame, and of each picture of it.
void Renderer::Drawing::complete(Surface& into)
{
    if (_isDirect)
        drawCameras(into);
    else
        finish(into);
    interface(into);
}

void Renderer::Drawing::Frame(int quality)
{
    _quality = QualityLevels()[static_cast<size_t>(quality)];
    if (_quality.Edges == EdgeQuality::Fine && !Graphics.HasFineEdges())
        _quality.Edges = EdgeQuality::Smooth;
    Graphics.Counted = {};
    // Shadows are computed while the previous frame is still being painted.
    Graphics.Precede(true);
    Shown& shown = Owner.Kept<Shown>();
    Solids.Now = Owner.Time.Now;
    Solids.Update(shown);
    Occluder::Update(shown.Occluders);

    _sun = nullptr;
    for (const Light* lamp : shown.Lights)
        if (lamp->Kind == Light::Form::Sun && (!_sun || lamp->Intensity > _sun->Intensity))
            _sun = lamp;
    std::vector<Camera*> onScreen, elsewhere;
    for (Camera* camera : shown.Cameras)
        (camera->Target ? elsewhere : onScreen).push_back(camera);
    auto byOrder = [](const Camera* a, const Camera* b) { return a->Order < b->Order; };
    std::stable_sort(onScreen.begin(), onScreen.end(), byOrder);
    std::stable_sort(elsewhere.begin(), elsewhere.end(), byOrder);

    // Shadows follow the camera that fills most of the screen.
    const Camera* first = nullptr;
    _onScreen.assign(onScreen.begin(), onScreen.end());
    _glow = nullptr;
    _grading = nullptr;
    for (Camera* camera : onScreen)
    {
        Glow* glowing = camera->Find<Glow>();
        if (glowing && glowing->IsActiveAndEnabled() && _quality.Glows && glowing->Intensity > 0)
            _glow = glowing;
        ColourGrading* graded = camera->Find<ColourGrading>();
        if (graded && graded->IsActiveAndEnabled() && graded->Lookup)
            _grading = graded;
    }
    _isGraded = _grading && alters(*_grading);
    if (_grading) // if created later, it would replace the glow in the first picture
        Graphics.Of(_grading->Lookup);
    _isDirect = _quality.Edges == EdgeQuality::Plain && !_glow && !_isGraded;
    if (!_isDirect)
        makeSurfaces();
    for (const Camera* camera : onScreen)
        if (!first || camera->Viewport.Width * camera->Viewport.Height > first->Viewport.Width * first->Viewport.Height)
            first = camera;
    if (!first && !elsewhere.empty())
        first = elsewhere.front();
    _shadowed = false;
    if (first && _sun && _sun->ShadowStrength > 0 && _sun->Intensity > 0 && _quality.Shadows != ShadowQuality::None)
        shadows(*first, *_sun);
    if (first)
    {
        const bool casts = _quality.Shadows != ShadowQuality::None;
        _casting.Choose(casts ? std::span<Light* const>(shown.Lights) : std::span<Light* const>(), *first,
                        Owner.Time.UnscaledDelta);
        lampShadows(*first);
    }
    Graphics.Precede(false);
    Graphics.Release();

    for (Camera* camera : elsewhere)
        if (camera->TakeRequest() || camera->DrawsEachFrame)
        {
            draw(*camera, Graphics.Of(camera->Target), true);
            Graphics.Done(Graphics.Of(camera->Target));
        }
    if (!_isDirect)
    {
        drawCameras(*_scene);
        Graphics.Hold();
        // Showing a frame waits until everything is painted, but the next steps have to wait for that anyway.
        Graphics.Show();
        Graphics.Done(*_scene);
        if (_glow)
            glow();
    }
    complete(Graphics.Window());
    Graphics.Finish(_isDirect);
    _isShown = true;
    Last = Graphics.Counted;
}

void Renderer::Drawing::drawCameras(Surface& surface)
{
    // Areas that no camera covers are black instead of showing the previous frame.
    if (_onScreen.empty() || !(_onScreen.front()->Viewport == Rect{0, 0, 1, 1}) ||
        _onScreen.front()->Behind == Camera::Backdrop::None)
    {
        Graphics.Into(surface);
        const Colour black(0, 0, 0, 0);
        Graphics.Clear(&black, true);
    }
    for (const Ref<Camera>& camera : _onScreen)
        if (camera)
            draw(*camera, surface, false);
}

std::shared_ptr<Texture> Renderer::Drawing::Picture()
{
    if (!_isDirect && !_scene) // nothing has been drawn yet
        return nullptr;
    const Surface& window = Graphics.Window();
    if (!_copy || _copy->Width != window.Width || _copy->Height != window.Height)
        _copy = Graphics.MakeSurface(window.Width, window.Height);
    complete(*_copy);
    return Graphics.Read(*_copy);
}

void Renderer::StartThread() { Gpu::StartThread(); }

Renderer::Renderer(App& app, const RendererSettings& settings)
{
    _drawing = std::make_unique<Drawing>(app, settings);
    app.Kept<Screen>() = {settings.Width, settings.Height};
}

Renderer::~Renderer() = default;

void Renderer::Resize(int width, int height)
{
    if (width <= 0 || height <= 0)
        return;
    _drawing->Graphics.Resize(width, height);
    _drawing->Owner.Kept<Screen>() = {width, height};
}

void Renderer::SetVSync(int interval) { _drawing->Graphics.SetVSync(interval); }

void Renderer::Present(double spareSeconds)
{
    if (_framesWithoutWaiting > 0)
    {
        --_framesWithoutWaiting;
        return;
    }
    const auto start = std::chrono::steady_clock::now();
    _drawing->Graphics.Release();
    _drawing->Graphics.Show();
    _drawing->Graphics.Wait();
    // If a machine is repeatedly too late, working on two frames at once is faster for it. After a while, waiting is
    // tried again.
    _lateFrames = secondsSince(start) > spareSeconds ? _lateFrames + 1 : std::max(0, _lateFrames - 1);
    if (_lateFrames >= 4)
        _lateFrames = 0, _framesWithoutWaiting = 600;
}

void Renderer::SetOverlay(OverlayFrame frame) { _drawing->Interface = std::move(frame); }

void Renderer::DrawInWorld(const OverlayFrame& frame, const Matrix& at, int layer)
{
    _drawing->Forget();
    _drawing->Labels.push_back({frame, at, 1u << layer});
}

void Renderer::DrawCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                         std::span<const Matrix> places, int layer)
{
    _drawing->Forget();
    _drawing->Solids.AddCrowd(mesh, material, places, layer);
}

const std::vector<QualityLevel>& Renderer::QualityLevels()
{
    static const std::vector<QualityLevel> levels{{"Fast", ShadowQuality::None, EdgeQuality::Plain, false, 4},
                                                  {"Good", ShadowQuality::Hard, EdgeQuality::Smooth, true},
                                                  {"Beautiful", ShadowQuality::Soft, EdgeQuality::Fine, true}};
    return levels;
}

void Renderer::SetQuality(int level) { _quality = std::clamp(level, 0, static_cast<int>(QualityLevels().size()) - 1); }

std::shared_ptr<Texture> Renderer::ReadPixels() { return _drawing->Picture(); }

std::shared_ptr<Texture> Renderer::ReadPixels(const Texture& target)
{
    auto surface = std::static_pointer_cast<Surface>(target.OnGpu);
    return surface ? _drawing->Graphics.Read(*surface) : nullptr;
}

const Renderer::Figures& Renderer::LastFrame() const { return _drawing->Last; }

void Renderer::Wait() { _drawing->Graphics.Wait(); }

/// Otherwise the next scene would keep the old one's meshes and pictures, because they would seem to be in use.
void Renderer::OnSceneGone() { _drawing->Solids.ForgetRemoved(_drawing->Owner.Kept<Shown>()); }

/// Follows the window before the frame's layout, so the interface never has the size of the last frame.
void Renderer::OnInput()
{
    const Window* window = App::Current().Find<Window>();
    if (!window)
        return;
    const Surface& own = _drawing->Graphics.Window();
    if (window->Width() != own.Width || window->Height() != own.Height)
        Resize(window->Width(), window->Height());
    if (_vsync != window->VSync)
        SetVSync(_vsync = window->VSync);
}

void Renderer::OnDraw()
{
    auto start = std::chrono::steady_clock::now();
    if (SkipsFrames)
    {
        _drawing->Labels.clear();
        _drawing->Solids.ForgetCrowds();
        return;
    }
    _drawing->Forget();
    _drawing->Frame(_quality);
    _drawing->Last.Milliseconds = secondsSince(start) * 1000;
}

} // namespace tarnwick
