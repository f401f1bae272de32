#pragma once
// To be included only by Gpu.cpp and Device.cpp.
#include "engine/render/Gpu.h"
#include <OgreDepthBuffer.h>
#include <mutex>

namespace tarnwick
{

/// The graphics library's data of a Surface.
struct Surface::Content
{
    Ogre::TexturePtr Picture;
    /// Only for surfaces that are drawn into.
    Ogre::RenderTarget* Target = nullptr;
    std::unique_ptr<Ogre::Viewport> View;
    int Width = 0, Height = 0;
    void End();
};

/// The graphics library's data of a VertexStore.
struct VertexStore::Content
{
    std::unique_ptr<Ogre::VertexData> Data;
    Ogre::HardwareVertexBufferSharedPtr Buffer;
    size_t Size = 0;
};

/// The graphics library. It must only be called from the thread on which this object was created. See Gpu for the
/// meaning of the functions.
class Device
{
public:
    Device(const RendererSettings& settings);
    ~Device();

    void Resize(int width, int height);
    void SetVSync(int interval);
    /// Makes a software rasteriser start painting what it has received so far.
    void Paint();
    void Finish(bool isShownAtOnce);
    void Show();

    void MakeSurface(Surface::Content& surface, int width, int height, bool onlyDepth, int samples);
    void MakePicture(Surface::Content& surface, int width, int height, bool hasSmaller);
    static void Reserve(VertexStore::Content& vertices, size_t count, bool eachFrame);

    /// Throws std::runtime_error if the source does not compile.
    ShaderPair Compile(const std::string& name, const std::string& options, const std::string& source);

    void Into(Surface::Content& surface, const Rect& part);
    void Clear(const Colour* colour, bool depth);
    void Clip(const Rect* pixels);
    void Use(ShaderPair& shader, const DrawState& state);
    void Set(ShaderPair& shader, int value, std::span<const float> numbers);
    void Put(int unit, const Surface::Content& surface, Gpu::Sampling sampling);
    void SetIndices(std::span<const uint32_t> indices);
    void Draw(ShaderPair& shader, const VertexStore::Content& vertices, size_t firstIndex, size_t count);
    void DrawScreen(ShaderPair& shader);

    std::shared_ptr<Surface::Content> Window = std::make_shared<Surface::Content>();
    bool IsSoftware = false, HasFineEdges = false;
    int SlotCount = 0;

    /// Returns the errors since the last call.
    std::vector<std::string> TakeComplaints();

private:
    struct LogFilter;
    void forget();
    void render(ShaderPair& shader, Ogre::RenderOperation& operation);

    std::unique_ptr<Ogre::LogManager> _log;
    std::unique_ptr<LogFilter> _filter;
    std::unique_ptr<Ogre::Root> _root;
    Ogre::RenderSystem* _system = nullptr;
    Ogre::RenderWindow* _ogreWindow = nullptr;
    void (*_flush)() = nullptr;
    std::map<Gpu::Sampling, Ogre::SamplerPtr> _samplers;
    Ogre::HardwareIndexBufferSharedPtr _indices;
    Ogre::IndexData _indexData;
    std::unique_ptr<VertexStore::Content> _screen;
    Surface::Content _blank;
    std::mutex _lock;
    std::vector<std::string> _complaints;
    bool _mobile = false, _bound = false, _waits = false;
    /// Vertices that a software rasteriser has received but does not paint yet.
    size_t _unpainted = 0;
    /// Vertices that are still to be drawn, of those that SetIndices has announced.
    size_t _expected = 0;
    int _surfaces = 0;
};

} // namespace tarnwick
