#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Vector.h"
#include "engine/render/Texture.h"
#include <map>
#include <string>

namespace tarnwick
{

/// Defines what a surface looks like: a shader and the values that it reads, by name. Everything that uses the same
/// material shares it, so a change is visible everywhere. To change it for a single renderer, see
/// MeshRenderer::OwnMaterial.
///
// clang-format off
///   shader         draws                              reads
///   "Voxel"        coloured corners, lit              _Tint, _deform; _GlowAmount, by which corners glow as far as alpha
///                                                     is below 1; _EmissionColor, in which they shine as far as that;
///                                                     _BeyondFog (1: as far away as the sky, and as clear)
///   "Scenery"      one colour and a picture, lit      _Color, _Metallic, _Glossiness, _EmissionColor, _MainTex
///   "Unlit"        corners × colour × picture         _Color, _MainTex
///   "Shield"       a bubble, seen where it is struck   _Color, _AllPower; _Struck: in which direction (grey: all over),
///                                                     and by its alpha how brightly
///   "SkyGradient"  three colours, top to bottom       _Color1 to _Color3, _Exponent1, _Exponent2, _Intensity; and before
///                                                     them _Stars, _Clouds (0..1), _CloudColor, _AllAround (1: below too)
///   "SkySun"       a sky with haze and a sun          _SunSize, _SunSizeConvergence, _AtmosphereThickness, _SkyTint,
///                                                     _GroundColor, _Exposure
///   "SkyPicture"   a picture all around (2:1)         _Tint, _Exposure, _MainTex
// clang-format on
///
/// A file (.material) names them: { "shader": "Scenery", "_Color": "#304050", "_Glossiness": 0.4, "_MainTex":
/// "textures/Plates" }, and "blend", "bothSides", "scale", "offset" and "scroll" where they differ.
class Material : public Asset
{
public:
    enum class Blending
    {
        None,
        /// By alpha.
        Mixed,
        /// Adds light to what is there.
        Added
    };

    std::string Shader = "Voxel";
    Blending Blend = Blending::None;
    bool BothSides = false;

    /// Returns an independent material with the same values.
    std::shared_ptr<Material> Copy() const;

    bool HasNumber(std::string_view name) const { return _numbers.contains(name); }
    float Number(std::string_view name, float otherwise = 0) const;
    tarnwick::Colour Colour(std::string_view name, const tarnwick::Colour& otherwise = tarnwick::Colour::White()) const;
    std::shared_ptr<tarnwick::Texture> Texture(std::string_view name = "_MainTex") const;
    void SetNumber(std::string_view name, float value);
    void SetColour(std::string_view name, const tarnwick::Colour& value);
    void SetTexture(std::string_view name, std::shared_ptr<tarnwick::Texture> texture);
    /// For "_MainTex". Texture coordinates are multiplied by the scale, then moved by the offset.
    Vector2 TextureScale() const { return _scale; }
    Vector2 TextureOffset() const { return _offset; }
    void SetTextureScale(Vector2 scale) { _scale = scale, ++_version; }
    void SetTextureOffset(Vector2 offset) { _offset = offset, ++_version; }
    /// For conveyor belts: how much the offset grows per second of game time.
    Vector2 ScrollSpeed;
    Vector2 TextureOffsetAt(double gameTime) const;

    /// Incremented with every change of a value.
    int Version() const { return _version; }

private:
    std::map<std::string, float, std::less<>> _numbers;
    std::map<std::string, tarnwick::Colour, std::less<>> _colours;
    std::map<std::string, std::shared_ptr<tarnwick::Texture>, std::less<>> _textures;
    Vector2 _scale{1, 1}, _offset;
    int _version = 1;
};

} // namespace tarnwick
