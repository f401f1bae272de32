#pragma once
// Only this folder's own files include this one: it brings the graphics library's headers with it.
#include "engine/base/Bounds.h"
#include "engine/render/Renderer.h"
#include <Ogre.h>
#include <OgreDepthBuffer.h>
#include <map>

namespace tarnwick
{

/// A picture or a drawing surface on the graphics side.
struct Surface
{
    Ogre::TexturePtr Picture;
    /// For what is drawn into.
    Ogre::RenderTarget* Target = nullptr;
    std::unique_ptr<Ogre::Viewport> View;
    int Version = 0;
    int Width = 0, Height = 0;
    ~Surface();
};

/// A pair of programs and the values they read: vectors of four parts.
struct ShaderPair
{
    Ogre::GpuProgramPtr Programs[2];
    Ogre::GpuProgramParametersSharedPtr Values[2];
    /// Where the vectors of each Gpu::Value lie; below zero where the program has none. A single place holds them all.
    std::vector<int> Places[2][4];
};

/// How a piece is put onto the picture.
struct DrawState
{
    Material::Blending Blend = Material::Blending::None;
    bool BothSides = false;
    bool DepthTest = true, DepthWrite = true;
    bool operator==(const DrawState&) const = default;
};

/// Vertices that change rarely, or ones that are written anew each frame.
class VertexStore
{
public:
    struct Part
    {
        Ogre::VertexElementType Type;
        Ogre::VertexElementSemantic Meaning;
    };
    VertexStore(std::initializer_list<Part> parts, bool eachFrame);
    ~VertexStore();
    VertexStore(const VertexStore&) = delete;

    /// Room for so many; what was there is lost when it has to grow.
    void Reserve(size_t count);
    size_t Room() const { return _room; }
    void Write(size_t first, size_t count, const void* vertices, bool forgetRest = false);

    Ogre::VertexData* Data() const { return _data; }

private:
    Ogre::VertexData* _data;
    Ogre::HardwareVertexBufferSharedPtr _buffer;
    size_t _size = 0, _room = 0;
    bool _eachFrame;
};

/// The thin layer over the graphics library: a window, surfaces, shaders and the drawing of triangles. Matrices and
/// coordinates are the game's own: left-handed, with front faces that run clockwise.
class Gpu
{
public:
    Gpu(App& app, const RendererSettings& settings);
    ~Gpu();
    Gpu(const Gpu&) = delete;

    /// What shaders read: scene0, scene1 and so on, extra0 and so on, and the lists slots and lamps.
    enum Value
    {
        Scene,
        Extra,
        Slots,
        Lamps,
        ValueCount
    };

    Surface& Window() { return _window; }
    void Resize(int width, int height);
    void SetVSync(int interval);
    /// The frame is drawn and may be shown. Most do that at once. A software rasteriser works on while the game already
    /// computes the next frame; its picture appears at Show, just before the window is drawn to again. `other` is any
    /// small surface that is free.
    void Finish(Surface& other);
    void Show();

    std::unique_ptr<Surface> MakeSurface(int width, int height, bool onlyDepth = false, int samples = 0);
    /// The texture's picture, brought up to date; white for none.
    Surface& Of(const std::shared_ptr<Texture>& texture);
    std::shared_ptr<Texture> Read(Surface& surface);

    /// Compiled at the first question; one that does not compile is logged, and draws nothing. `options` is a list of
    /// words that the source asks for with #ifdef.
    ShaderPair& Shader(const std::string& name, const std::string& options = {});

    /// Draws go here from now on, into a part of it (from the upper left, 0..1).
    void Into(Surface& surface, const Rect& part = {0, 0, 1, 1});
    /// The sign of y in what vertex shaders answer.
    float FlipY() const { return _flipsY ? -1.0f : 1.0f; }
    /// All of a surface is drawn: what was drawn finer than it is becomes its picture.
    void Done(Surface& surface);
    void Clear(const Colour* colour, bool depth);
    void Clip(const Rect* pixels);
    void Use(ShaderPair& shader, const DrawState& state);
    void Set(Value value, const float* numbers, size_t vectors);
    enum class Sampling
    {
        Smooth,
        Nearest,
        SmoothRepeating,
        NearestRepeating,
        Shadow
    };
    void Put(int unit, Surface& surface, Sampling sampling);
    /// Sampled as the texture says; white for none.
    void Put(int unit, const std::shared_ptr<Texture>& texture);
    /// Indices for all draws that follow, in one go.
    void SetIndices(const std::vector<uint32_t>& indices);
    void Draw(const VertexStore& vertices, size_t firstIndex, size_t count);
    /// One triangle over the whole surface.
    void DrawScreen();

    bool IsMobile() const { return _mobile; }
    /// How many objects one draw can move by themselves.
    int SlotCount() const { return _slotCount; }
    static constexpr int RowsPerSlot = 5;

    /// The Scene list of whatever is used from now on.
    std::vector<float> SceneValues;
    Renderer::Figures Counted;

private:
    struct LogFilter;
    std::string source(const std::string& name);
    ShaderPair compile(const std::string& name, const std::string& options);

    App& _app;
    std::unique_ptr<Ogre::LogManager> _log;
    std::unique_ptr<LogFilter> _filter;
    std::unique_ptr<Ogre::Root> _root;
    Ogre::RenderSystem* _system = nullptr;
    Ogre::RenderWindow* _ogreWindow = nullptr;
    Surface _window;
    Surface* _into = nullptr;
    std::map<std::string, ShaderPair> _shaders;
    ShaderPair* _shader = nullptr;
    std::vector<std::weak_ptr<Surface>> _pictures;
    std::shared_ptr<Texture> _white;
    std::map<Sampling, Ogre::SamplerPtr> _samplers;
    Ogre::HardwareIndexBufferSharedPtr _indices;
    Ogre::IndexData _indexData;
    std::unique_ptr<VertexStore> _screen;
    bool _mobile = false, _flipsY = false, _bound = false, _isSoftware = false, _waits = false;
    int _slotCount = 0;
    int _surfaces = 0;
};

} // namespace tarnwick
