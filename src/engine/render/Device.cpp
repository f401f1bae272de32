#include "engine/render/Device.h"
#include <dlfcn.h>
#include <utility>

namespace tarnwick
{

namespace
{
const char* const valueNames[Gpu::ValueCount] = {"scene", "extra", "slots", "lamps"};
/// The number of vectors that have their own names; 0 for lists. The library rejects lists if a shader does not use
/// their end.
constexpr int valueCounts[Gpu::ValueCount] = {15, 7, 0, 0};
const Ogre::String& group = Ogre::RGN_DEFAULT;
/// The number of vertices that a software rasteriser receives before it paints them. Its painter threads wait for each
/// other after each portion.
constexpr size_t mostUnpainted = 45'000;
/// Towards the end, the portions get smaller, so that waiting for the last one takes less time. They never get smaller
/// than this.
constexpr size_t leastUnpainted = 20'000;
/// The number of passes that a software driver may still remember when a frame is complete.
constexpr int mostRemembered = 8;

/// Returns what the game needs and a driver for OpenGL ES 2 lacks, or an empty text. Newer versions promise all of
/// this. Call it once there is a window.
std::string missingFrom(const Ogre::RenderSystemCapabilities& driver)
{
    if (!driver.hasCapability(Ogre::RSC_32BIT_INDEX))
        return "32-bit indices";
    if (!driver.hasCapability(Ogre::RSC_NON_POWER_OF_2_TEXTURES) || driver.getNonPOW2TexturesLimited())
        return "textures of every size";
    using Ask = void (*)(unsigned shader, unsigned type, int* range, int* precision);
    constexpr unsigned fragmentShader = 0x8B30, highFloat = 0x8DF2;
    int range[2] = {}, precision = 0;
    const auto ask = reinterpret_cast<Ask>(dlsym(RTLD_DEFAULT, "glGetShaderPrecisionFormat"));
    if (ask)
        ask(fragmentShader, highFloat, range, &precision);
    return !ask || precision > 0 ? "" : "precise numbers in fragment shaders";
}

/// Returns how many vectors a vertex shader can read. This is a template because the function's name depends on the
/// version of the library.
template <class Capabilities>
int vectorsOf(const Capabilities& driver)
{
    if constexpr (requires { driver.getVertexProgramConstantFloatCount(); })
        return driver.getVertexProgramConstantFloatCount();
    else
        return driver.getConstantFloatCount(Ogre::GPT_VERTEX_PROGRAM);
}
} // namespace

/// Discards the library's own log, except for errors.
struct Device::LogFilter : public Ogre::LogListener
{
    explicit LogFilter(Device& device) : Owner(device) {}
    void messageLogged(const Ogre::String& message, Ogre::LogMessageLevel level, bool, const Ogre::String&,
                       bool& skip) override
    {
        skip = true;
        if (level < Ogre::LML_CRITICAL)
            return;
        const std::lock_guard lock(Owner._lock);
        Owner._complaints.push_back("Drawing: " + message);
    }
    Device& Owner;
};

void Surface::Content::End()
{
    View.reset();
    if (Picture)
        Ogre::TextureManager::getSingleton().remove(Picture->getHandle());
    Picture.reset();
}

void Device::Reserve(VertexStore::Content& vertices, size_t count, bool eachFrame)
{
    vertices.Buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(
        vertices.Size, count,
        eachFrame ? Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE
                  : Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY);
    vertices.Data->vertexBufferBinding->setBinding(0, vertices.Buffer);
    vertices.Data->vertexCount = count;
    // The library identifies the buffer that it last passed to the driver by its address, and a new buffer may have the
    // address of a deleted one. Changing the declaration makes the library pass it again.
    Ogre::VertexDeclaration& declaration = *vertices.Data->vertexDeclaration;
    const Ogre::VertexElement first = *declaration.getElement(0);
    declaration.modifyElement(0, first.getSource(), first.getOffset(), first.getType(), first.getSemantic(),
                              first.getIndex());
}

Device::Device(const RendererSettings& settings) : _mobile(settings.Mobile)
{
    if (Ogre::Root::getSingletonPtr())
        throw std::runtime_error("another game in this process is already drawing");
    _log = std::make_unique<Ogre::LogManager>();
    _filter = std::make_unique<LogFilter>(*this);
    constexpr bool isDefault = true, writesToConsole = false, hasNoFile = true;
    _log->createLog("", isDefault, writesToConsole, hasNoFile)->addListener(_filter.get());
    std::string failure;
    try
    {
        _root = std::make_unique<Ogre::Root>("", "", "");
        _root->loadPlugin(std::string(TARNWICK_OGRE_PLUGINS "/") +
                          (_mobile ? "RenderSystem_GLES2" : "RenderSystem_GL3Plus"));
        _system = _root->getAvailableRenderers().at(0);
        _root->setRenderSystem(_system);
        _root->initialise(false);
        Ogre::NameValuePairList options{{"vsync", "false"}, {"title", "Tarnwick"}};
        if (!settings.WindowHandle.empty())
            options["parentWindowHandle"] = settings.WindowHandle;
        _ogreWindow = _root->createRenderWindow("Tarnwick", static_cast<unsigned>(settings.Width),
                                                static_cast<unsigned>(settings.Height), false, &options);
        _ogreWindow->setAutoUpdated(false);
        const bool isOld = _mobile && _system->getDriverVersion().major < 3;
        if (const std::string missing = isOld ? missingFrom(*_system->getCapabilities()) : ""; !missing.empty())
            failure = "the graphics driver does not support " + missing;
    }
    catch (const Ogre::Exception& error)
    {
        failure = (_mobile ? "OpenGL ES 2 cannot be used: " : "OpenGL cannot be used: ") + error.getDescription();
    }
    if (!failure.empty())
    {
        _root.reset(); // only after the exception is gone, because it may belong to the plugin that this unloads
        throw std::runtime_error(failure);
    }
    const std::string& device = _system->getCapabilities()->getDeviceName();
    // Only newer versions of OpenGL ES can draw surfaces at a higher resolution.
    HasFineEdges = !_mobile || _system->getDriverVersion().major >= 3;
    IsSoftware = device.find("llvmpipe") != std::string::npos || device.find("softpipe") != std::string::npos;
    // The plugin has loaded the driver, whichever it is.
    _flush = reinterpret_cast<void (*)()>(dlsym(RTLD_DEFAULT, "glFlush"));
    Window->Target = _ogreWindow;
    Window->Width = settings.Width, Window->Height = settings.Height;
    Window->View = std::make_unique<Ogre::Viewport>(nullptr, _ogreWindow, 0, 0, 1, 1, 0);

    // Phones guarantee 128 vectors for all values of a vertex shader. The scene uses some of them.
    int vectors = _mobile ? 128 : 1024;
    if (int promised = vectorsOf(*_system->getCapabilities()); _mobile && promised > vectors)
        vectors = std::min(promised, 1024);
    SlotCount = std::min((vectors - 36) / Gpu::RowsPerSlot, 120);

    _screen = std::make_unique<VertexStore::Content>();
    _screen->Data = std::make_unique<Ogre::VertexData>();
    _screen->Data->vertexDeclaration->addElement(0, 0, Ogre::VET_FLOAT2, Ogre::VES_POSITION);
    _screen->Size = 2 * sizeof(float);
    Reserve(*_screen, 3, false);
    const float corners[] = {-1, -1, -1, 3, 3, -1};
    _screen->Buffer->writeData(0, sizeof(corners), corners);
    using Sampling = Gpu::Sampling;
    for (Sampling sampling :
         {Sampling::Smooth, Sampling::Nearest, Sampling::SmoothRepeating, Sampling::NearestRepeating, Sampling::Shadow})
    {
        bool repeats = sampling == Sampling::SmoothRepeating || sampling == Sampling::NearestRepeating;
        bool sharp = sampling == Sampling::Nearest || sampling == Sampling::NearestRepeating ||
                     (_mobile && sampling == Sampling::Shadow);
        Ogre::SamplerPtr sampler = Ogre::TextureManager::getSingleton().createSampler();
        sampler->setAddressingMode(repeats ? Ogre::TAM_WRAP : Ogre::TAM_CLAMP);
        Ogre::FilterOptions filter = sharp ? Ogre::FO_POINT : Ogre::FO_LINEAR;
        sampler->setFiltering(filter, filter, repeats && !sharp ? Ogre::FO_POINT : Ogre::FO_NONE);
        if (sampling == Sampling::Shadow && !_mobile)
        {
            sampler->setCompareEnabled(true);
            sampler->setCompareFunction(Ogre::CMPF_LESS_EQUAL);
        }
        _samplers[sampling] = sampler;
    }
}

Device::~Device()
{
    Window->View.reset();
    _samplers.clear();
    _screen.reset();
    _blank.End();
    _indexData.indexBuffer.reset();
    _indices.reset();
    _root.reset();
}

std::vector<std::string> Device::TakeComplaints()
{
    const std::lock_guard lock(_lock);
    return std::exchange(_complaints, {});
}

void Device::Resize(int width, int height)
{
    _ogreWindow->resize(static_cast<unsigned>(width), static_cast<unsigned>(height));
    Window->Width = width, Window->Height = height;
    Window->View->_updateDimensions();
}

void Device::SetVSync(int interval)
{
    _ogreWindow->setVSyncInterval(static_cast<unsigned>(std::max(1, interval)));
    _ogreWindow->setVSyncEnabled(interval > 0);
}

void Device::Paint()
{
    _unpainted = 0;
    if (_flush)
        _flush();
}

void Device::Finish(bool isShownAtOnce)
{
    _waits = true;
    if (!IsSoftware || isShownAtOnce)
        return Show();
    Paint();
    forget();
}

/// A software driver remembers the targets of recent passes until it needs their place for others. Reading such a
/// target waits for all painter threads. In the next frame, the scene would therefore wait for its own shadows, even
/// though they were finished long ago. To avoid this, empty passes take those places while the last pass is being
/// painted.
void Device::forget()
{
    if (!_blank.Target)
        MakeSurface(_blank, 4, 4, false, 0);
    const Colour black(0, 0, 0);
    for (int i = 0; i < mostRemembered; ++i)
    {
        Into(_blank, {0, 0, 1, 1});
        Clear(&black, false);
        Paint();
    }
}

void Device::Show()
{
    if (!std::exchange(_waits, false))
        return;
    _system->_endFrame();
    _bound = false;
    _ogreWindow->swapBuffers();
}

void Device::MakeSurface(Surface::Content& surface, int width, int height, bool onlyDepth, int samples)
{
    surface.Picture = Ogre::TextureManager::getSingleton().createManual(
        "surface" + std::to_string(++_surfaces), group, Ogre::TEX_TYPE_2D, static_cast<unsigned>(width),
        static_cast<unsigned>(height), 0, onlyDepth ? Ogre::PF_DEPTH16 : Ogre::PF_BYTE_RGBA, Ogre::TU_RENDERTARGET,
        nullptr, false, static_cast<unsigned>(samples));
    surface.Target = surface.Picture->getBuffer()->getRenderTarget();
    surface.Target->setAutoUpdated(false);
    if (onlyDepth)
        surface.Target->setDepthBufferPool(Ogre::DepthBuffer::POOL_NO_DEPTH);
    surface.View = std::make_unique<Ogre::Viewport>(nullptr, surface.Target, 0, 0, 1, 1, 0);
    surface.Width = width, surface.Height = height;
}

void Device::MakePicture(Surface::Content& surface, int width, int height, bool hasSmaller)
{
    surface.Picture = Ogre::TextureManager::getSingleton().createManual(
        "picture" + std::to_string(++_surfaces), group, Ogre::TEX_TYPE_2D, static_cast<unsigned>(width),
        static_cast<unsigned>(height), hasSmaller ? Ogre::MIP_UNLIMITED : 0, Ogre::PF_BYTE_RGBA,
        Ogre::TU_DYNAMIC_WRITE_ONLY);
    surface.Width = width, surface.Height = height;
}

ShaderPair Device::Compile(const std::string& name, const std::string& options, const std::string& source)
{
    ShaderPair pair;
    std::string words;
    for (size_t at = 0; at < options.size();)
    {
        size_t end = std::min(options.find(' ', at), options.size());
        if (end > at)
            words += "#define " + options.substr(at, end - at) + "\n";
        at = end + 1;
    }
    for (int stage = 0; stage < 2; ++stage)
    {
        std::string text = _mobile ? "#version 100\n#define MOBILE\n" : "#version 330 core\n";
        text += stage == 0 ? "#define VERTEX\n" : "#define FRAGMENT\n";
        text += "#define SLOT_ROWS " + std::to_string(SlotCount * Gpu::RowsPerSlot) + "\n" + words + source;
        Ogre::HighLevelGpuProgramPtr program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(
            name + " " + options + (stage == 0 ? " vertex" : " fragment"), group, _mobile ? "glsles" : "glsl",
            stage == 0 ? Ogre::GPT_VERTEX_PROGRAM : Ogre::GPT_FRAGMENT_PROGRAM);
        program->setSource(text);
        program->load();
        if (program->hasCompileError() || !program->isSupported())
            throw std::runtime_error("'" + name + "' does not compile");
        pair.Programs[stage] = program;
        pair.Values[stage] = program->createParameters();
        for (int value = 0; value < Gpu::ValueCount; ++value)
            for (int i = 0; i < std::max(1, valueCounts[value]); ++i)
            {
                const Ogre::GpuConstantDefinition* found = pair.Values[stage]->_findNamedConstantDefinition(
                    valueNames[value] + (valueCounts[value] ? std::to_string(i) : ""));
                pair.Places[stage][value].push_back(found ? static_cast<int>(found->physicalIndex) : -1);
            }
        for (int unit = 0; unit < 4; ++unit)
            if (std::string picture = "picture" + std::to_string(unit);
                pair.Values[stage]->_findNamedConstantDefinition(picture))
                pair.Values[stage]->setNamedConstant(picture, unit);
    }
    return pair;
}

void Device::Into(Surface::Content& surface, const Rect& part)
{
    Ogre::Viewport& view = *surface.View;
    if (view.getLeft() != part.X || view.getTop() != part.Y || view.getWidth() != part.Width ||
        view.getHeight() != part.Height)
        view.setDimensions(part.X, part.Y, part.Width, part.Height);
    _system->_setViewport(&view);
    _bound = false;
    _unpainted = 0;
}

void Device::Clear(const Colour* colour, bool depth)
{
    // The stencil shares its memory with the depth. If it were not cleared too, every pixel would have to be read
    // first.
    Ogre::ColourValue value =
        colour ? Ogre::ColourValue(colour->R, colour->G, colour->B, colour->A) : Ogre::ColourValue::Black;
    _system->clearFrameBuffer((colour ? static_cast<unsigned>(Ogre::FBT_COLOUR) : 0u) |
                                  (depth ? static_cast<unsigned>(Ogre::FBT_DEPTH | Ogre::FBT_STENCIL) : 0u),
                              value);
}

void Device::Clip(const Rect* pixels)
{
    if (!pixels)
        _system->setScissorTest(false);
    else
        _system->setScissorTest(true, Ogre::Rect(static_cast<int>(pixels->X), static_cast<int>(pixels->Y),
                                                 static_cast<int>(pixels->X + pixels->Width),
                                                 static_cast<int>(pixels->Y + pixels->Height)));
}

void Device::Use(ShaderPair& shader, const DrawState& state)
{
    for (const Ogre::GpuProgramPtr& program : shader.Programs)
        _system->bindGpuProgram(program->_getBindingDelegate());
    Ogre::ColourBlendState blend;
    if (state.Blend == Material::Blending::Mixed)
    {
        // Alpha holds how much a pixel glows. Objects behind a transparent one glow less.
        blend.sourceFactor = Ogre::SBF_SOURCE_ALPHA, blend.destFactor = Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
        blend.sourceFactorAlpha = Ogre::SBF_ZERO, blend.destFactorAlpha = Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
    }
    else if (state.Blend == Material::Blending::Added)
        blend.destFactor = blend.destFactorAlpha = Ogre::SBF_ONE;
    _system->setColourBlendState(blend);
    _system->_setDepthBufferParams(state.DepthTest, state.DepthWrite);
    _system->_setCullingMode(state.BothSides ? Ogre::CULL_NONE : Ogre::CULL_ANTICLOCKWISE);
    _bound = false;
}

void Device::Set(ShaderPair& shader, int value, std::span<const float> numbers)
{
    for (int stage = 0; stage < 2; ++stage)
    {
        const std::vector<int>& places = shader.Places[stage][value];
        const size_t each = places.size() == 1 ? numbers.size() : 4;
        for (size_t i = 0; i < places.size() && i * 4 < numbers.size(); ++i)
            if (places[i] >= 0)
                shader.Values[stage]->_writeRawConstants(static_cast<size_t>(places[i]), numbers.data() + i * 4, each);
    }
    _bound = false;
}

void Device::Put(int unit, const Surface::Content& surface, Gpu::Sampling sampling)
{
    _system->_setTexture(static_cast<size_t>(unit), true, surface.Picture);
    _system->_setSampler(static_cast<size_t>(unit), *_samplers[sampling]);
}

void Device::SetIndices(std::span<const uint32_t> indices)
{
    _expected = indices.size();
    if (!_indices || _indices->getNumIndexes() < indices.size())
        _indices = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
            Ogre::HardwareIndexBuffer::IT_32BIT, std::max<size_t>(indices.size() * 3 / 2, 4096),
            Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE);
    if (!indices.empty())
        _indices->writeData(0, indices.size_bytes(), indices.data(), true);
    _indexData.indexBuffer = _indices;
}

void Device::render(ShaderPair& shader, Ogre::RenderOperation& operation)
{
    if (!_bound)
    {
        _system->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, shader.Values[0], Ogre::GPV_ALL);
        _system->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, shader.Values[1], Ogre::GPV_ALL);
        _bound = true;
    }
    operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
    _system->_render(operation);
}

void Device::Draw(ShaderPair& shader, const VertexStore::Content& vertices, size_t firstIndex, size_t count)
{
    Ogre::RenderOperation operation;
    operation.vertexData = vertices.Data.get();
    operation.indexData = &_indexData;
    operation.useIndexes = true;
    _indexData.indexStart = firstIndex;
    _indexData.indexCount = count;
    render(shader, operation);
    // Otherwise, a software rasteriser would start painting only once the surface is complete, and this thread would
    // wait for it.
    _unpainted += count;
    _expected -= std::min(_expected, count);
    if (IsSoftware && _unpainted > std::clamp(_expected, leastUnpainted, mostUnpainted))
        Paint();
}

void Device::DrawScreen(ShaderPair& shader)
{
    Ogre::RenderOperation operation;
    operation.vertexData = _screen->Data.get();
    operation.useIndexes = false;
    render(shader, operation);
}

} // namespace tarnwick
