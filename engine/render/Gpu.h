#pragma once
// Only this folder's own files include this one: it brings the graphics library's headers with it.
#include "engine/base/Bounds.h"
#include "engine/base/Worker.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sheet.h"
#include <Ogre.h>
#include <map>

namespace tarnwick
{

class Device;

/// A picture or a drawing surface on the graphics side.
struct Surface
{
    Surface();
    ~Surface();
    Surface(const Surface&) = delete;
    /// Gives back what the graphics library holds.
    void End();

    int Version = 0;
    int Width = 0, Height = 0;
    /// When somebody last asked for a texture's picture, in seconds; below zero for what exists only here.
    double AskedAt = -1;
    /// Whether what is drawn into it stands on its head for the library.
    bool IsFlipped = false;
    struct Content;
    std::shared_ptr<Content> Own;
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
    /// The next Reserve makes it anew, of whatever size.
    void Clear() { _room = 0; }
    void Write(size_t first, size_t count, const void* vertices, bool forgetRest = false);

    struct Content;
    const std::shared_ptr<Content>& Own() const { return _own; }

private:
    std::shared_ptr<Content> _own;
    size_t _size = 0, _room = 0;
    bool _eachFrame;
};

/// The thin layer over the graphics library: a window, surfaces, shaders and the drawing of triangles. Matrices and
/// coordinates are the game's own: left-handed, with front faces that run clockwise.
///
/// A driver has much to do for each draw; one without a graphics chip works out every corner itself. So nothing here
/// waits for it: calls are noted with copies of all that they need, and a thread of their own passes them on to the
/// library (Device), while the game goes on with its frame.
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
    /// computes the next frame; its picture appears at Show, unless the next one needs its place anyway.
    void Finish(bool isShownAtOnce = false);
    void Show();
    /// Has a software rasteriser begin with what it has been given so far.
    void Paint();
    /// Whoever reads a surface that a software rasteriser still paints waits for it. So what is asked for after Hold is
    /// kept back until Release, and what is asked for while Precede is on comes before it.
    void Hold();
    void Precede(bool precedes);
    void Release();
    /// Until all that was asked for has been done, but for what a software rasteriser still paints.
    void Wait();

    std::unique_ptr<Surface> MakeSurface(int width, int height, bool onlyDepth = false, int samples = 0);
    /// The texture's picture, brought up to date; white for none. What nobody has asked for in a minute is given back.
    Surface& Of(const std::shared_ptr<Texture>& texture);
    std::shared_ptr<Texture> Read(Surface& surface);

    /// Compiled at the first question; one that does not compile is logged, and draws nothing. `options` is a list of
    /// words that the source asks for with #ifdef.
    ShaderPair& Shader(const std::string& name, const std::string& options = {});

    /// Draws go here from now on, into a part of it (from the upper left, 0..1).
    void Into(Surface& surface, const Rect& part = {0, 0, 1, 1});
    /// The sign of y in what vertex shaders answer.
    float FlipY() const;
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

    bool IsSoftware() const { return _isSoftware; }
    /// How many objects one draw can move by themselves.
    int SlotCount() const { return _slotCount; }
    static constexpr int RowsPerSlot = 5;

    /// The Scene list of whatever is used from now on.
    std::vector<float> SceneValues;
    Renderer::Figures Counted;

private:
    Surface& of(Sheet& sheet);
    std::shared_ptr<Surface> makePicture(int width, int height, bool hasSmaller);
    void giveBack();
    void keep(Texture& texture, const std::shared_ptr<Surface>& surface);
    static void fill(Surface& surface, const Sheet::Part& part, const Colour32* pixels, int across);
    std::string source(const std::string& name);
    void complain();

    App& _app;
    /// The thread's own.
    std::unique_ptr<Device> _device;
    Surface _window;
    Surface* _into = nullptr;
    std::map<std::string, ShaderPair> _shaders;
    ShaderPair* _shader = nullptr;
    std::vector<std::weak_ptr<Surface>> _pictures;
    std::shared_ptr<Texture> _white;
    bool _mobile = false, _isSoftware = false;
    int _slotCount = 0;
    /// Frames that were asked for, and those that the thread has done.
    int64_t _frames = 0;
    double _lookedAt = 0;
    std::atomic<int64_t> _framesDone = 0;
};

} // namespace tarnwick
