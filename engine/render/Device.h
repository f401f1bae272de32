#pragma once
// Only Gpu.cpp and Device.cpp include this one.
#include "engine/render/Gpu.h"
#include <OgreDepthBuffer.h>
#include <mutex>

namespace tarnwick
{

/// What a Surface is to the graphics library.
struct Surface::Content
{
    Ogre::TexturePtr Picture;
    /// For what is drawn into.
    Ogre::RenderTarget* Target = nullptr;
    std::unique_ptr<Ogre::Viewport> View;
    int Width = 0, Height = 0;
    void End();
};

/// What a VertexStore is to the graphics library.
struct VertexStore::Content
{
    std::unique_ptr<Ogre::VertexData> Data;
    Ogre::HardwareVertexBufferSharedPtr Buffer;
    size_t Size = 0;
};

/// The graphics library, whose every call comes from the one thread on which this is made. See Gpu for what they mean.
class Device
{
public:
    Device(const RendererSettings& settings);
    ~Device();

    void Resize(int width, int height);
    void SetVSync(int interval);
    /// A software rasteriser begins with what it has.
    void Paint();
    void Finish(bool isShownAtOnce);
    void Show();

    void MakeSurface(Surface::Content& surface, int width, int height, bool onlyDepth, int samples);
    void MakePicture(Surface::Content& surface, int width, int height, bool hasSmaller);
    static void Reserve(VertexStore::Content& vertices, size_t count, bool eachFrame);

    /// Throws std::runtime_error for one that does not compile.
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
    bool IsSoftware = false;
    int SlotCount = 0;

    /// What went wrong since the last question.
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
    /// Corners that a software rasteriser has taken but does not paint yet.
    size_t _unpainted = 0;
    /// Corners that are still to come of those that SetIndices has announced.
    size_t _expected = 0;
    int _surfaces = 0;
};

} // namespace tarnwick
