#pragma once
// To be included only by files in this folder, because it includes headers of the graphics library.
#include "engine/base/Bounds.h"
#include "engine/base/Worker.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sheet.h"
#include <Ogre.h>
#include <map>

namespace tarnwick
{

class Device;

/// A texture or a render target on the graphics side.
struct Surface
{
    Surface();
    ~Surface();
    Surface(const Surface&) = delete;
    /// Frees what the graphics library holds.
    void End();

    int Version = 0;
    int Width = 0, Height = 0;
    /// For a texture's picture: when it was last requested, in seconds. Below zero if the content exists only here and
    /// must be kept.
    double AskedAt = -1;
    /// True if the library needs anything drawn into it to be upside down.
    bool IsFlipped = false;
    struct Content;
    std::shared_ptr<Content> Own;
};

/// A vertex shader and a fragment shader, with the values that they read. Values are vectors with four components.
struct ShaderPair
{
    Ogre::GpuProgramPtr Programs[2];
    Ogre::GpuProgramParametersSharedPtr Values[2];
    /// The positions of the vectors of each Gpu::Value, below zero if the program does not use them. A list has a
    /// single position.
    std::vector<int> Places[2][4];
};

/// How something is combined with the existing picture.
struct DrawState
{
    Material::Blending Blend = Material::Blending::None;
    bool BothSides = false;
    bool DepthTest = true, DepthWrite = true;
    bool operator==(const DrawState&) const = default;
};

/// A vertex buffer. Its vertices either change rarely or are rewritten each frame.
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

    /// Makes room for this many vertices. If the buffer has to grow, its content is lost.
    void Reserve(size_t count);
    size_t Room() const { return _room; }
    /// Makes the next Reserve create a new buffer, whatever its size.
    void Clear() { _room = 0; }
    void Write(size_t first, size_t count, const void* vertices, bool forgetRest = false);

    struct Content;
    const std::shared_ptr<Content>& Own() const { return _own; }

private:
    std::shared_ptr<Content> _own;
    size_t _size = 0, _room = 0;
    bool _eachFrame;
};

/// A thin layer over the graphics library: a window, surfaces, shaders, and drawing of triangles. Matrices and
/// coordinates are those of the game: left-handed, with clockwise front faces.
///
/// Each draw call is expensive for a driver, and a driver without a graphics chip computes every vertex itself.
/// Therefore, nothing here waits for the driver. Calls are recorded with copies of all their data, and a separate
/// thread passes them on to the library (Device) while the game continues with its frame.
class Gpu
{
public:
    /// See Renderer.
    static void StartThread();
    Gpu(App& app, const RendererSettings& settings);
    ~Gpu();
    Gpu(const Gpu&) = delete;

    /// The values that shaders read: scene0, scene1 and so on; extra0 and so on; and the lists `slots` and `lamps`.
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
    /// Call this when a frame is complete and may be shown. Most drivers show it at once. A software rasteriser
    /// continues painting while the game already computes the next frame. Its picture appears when Show is called, or
    /// earlier if the next frame needs its place.
    void Finish(bool isShownAtOnce = false);
    void Show();
    /// Makes a software rasteriser start painting what it has received so far.
    void Paint();
    /// Reading a surface that a software rasteriser is still painting means waiting for it. Therefore, calls after Hold
    /// are kept back until Release. Calls made while Precede is on are executed before them.
    void Hold();
    void Precede(bool precedes);
    void Release();
    /// Waits until all calls have been executed. A software rasteriser may still be painting.
    void Wait();

    std::unique_ptr<Surface> MakeSurface(int width, int height, bool onlyDepth = false, int samples = 0);
    /// Returns the texture's picture, updated if necessary, or a white one for null. Pictures that were not requested
    /// for a minute are freed.
    Surface& Of(const std::shared_ptr<Texture>& texture);
    std::shared_ptr<Texture> Read(Surface& surface);

    /// Returns a shader, which is compiled on first use. If it does not compile, this is logged, and it draws nothing.
    /// `options` is a list of words that the source checks with #ifdef.
    ShaderPair& Shader(const std::string& name, const std::string& options = {});

    /// Directs all following draw calls to a part of this surface (measured from the upper left, 0..1).
    void Into(Surface& surface, const Rect& part = {0, 0, 1, 1});
    /// The sign of y in the output of vertex shaders.
    float FlipY() const;
    /// Call this when a surface is complete. If it was drawn at a higher resolution, it is scaled down to its final
    /// picture.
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
    /// Uses the texture's own sampling settings. Null for white.
    void Put(int unit, const std::shared_ptr<Texture>& texture);
    /// Sets the indices for all following draw calls at once.
    void SetIndices(const std::vector<uint32_t>& indices);
    void Draw(const VertexStore& vertices, size_t firstIndex, size_t count);
    /// Draws one triangle that covers the whole surface.
    void DrawScreen();

    bool IsSoftware() const { return _isSoftware; }
    /// The number of objects that can be moved individually in one draw call.
    int SlotCount() const { return _slotCount; }
    /// False if surfaces always have one sample per pixel.
    bool HasFineEdges() const { return _hasFineEdges; }
    static constexpr int RowsPerSlot = 5;

    /// The Scene values for all shaders used from now on.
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
    /// Only used by the drawing thread.
    std::unique_ptr<Device> _device;
    Surface _window;
    Surface* _into = nullptr;
    std::map<std::string, ShaderPair> _shaders;
    ShaderPair* _shader = nullptr;
    std::vector<std::weak_ptr<Surface>> _pictures;
    std::shared_ptr<Texture> _white;
    bool _mobile = false, _isSoftware = false, _hasFineEdges = false;
    int _slotCount = 0;
    /// The number of frames that were requested, and the number that the thread has finished.
    int64_t _frames = 0;
    double _lookedAt = 0;
    std::atomic<int64_t> _framesDone = 0;
};

} // namespace tarnwick
