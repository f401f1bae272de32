/*
 * Draws through Ogre's render system directly, setting each state by hand. Into picks a surface
 * and drops the current shader; Use then binds a shader with its blending, depth and culling; Set
 * and Put supply numbers and pictures; Draw renders. The current shader and the flag for bound
 * values are shared by all of these, so that order matters. Of turns a Texture into a Surface on
 * demand and uploads it again when its version changes. Finish and Show end the frame, and a
 * software rasteriser gets its Show later than other devices do.
 */
#include "engine/render/Gpu.h"
#include "engine/base/Files.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
// Values with a count are looked up one by one with their number appended, "scene0" to "scene14";
// those with a count of 0 by the bare name, as one array.
const char* const valueNames[Gpu::ValueCount] = {"scene", "extra", "slots", "lamps"};
/// How many vectors have a name of their own; none for lists. The library refuses lists of which a shader leaves out
/// the end.
constexpr int valueCounts[Gpu::ValueCount] = {15, 7, 0, 0};
const Ogre::String& group = Ogre::RGN_DEFAULT;
} // namespace

/// The library's own log goes nowhere, but for what went wrong.
struct Gpu::LogFilter : public Ogre::LogListener
{
    explicit LogFilter(App& app) : Owner(app) {}
    void messageLogged(const Ogre::String& message, Ogre::LogMessageLevel level, bool, const Ogre::String&,
                       bool& skip) override
    {
        skip = true;
        if (level >= Ogre::LML_CRITICAL)
            Owner.Log.Warning("Drawing: " + message);
    }
    App& Owner;
};

// The view goes first, since it refers to the target that belongs to Picture. A Surface can
// outlive the library, hence the question whether the texture manager still exists.
Surface::~Surface()
{
    View.reset();
    if (Picture && Ogre::TextureManager::getSingletonPtr())
        Ogre::TextureManager::getSingleton().remove(Picture->getHandle());
}

// Parts lie one behind the other without gaps, so their order must be that of the vertex struct.
// SolidParts gives offsets 0, 12, 16 and 20, and a size of 28 bytes.
VertexStore::VertexStore(std::initializer_list<Part> parts, bool eachFrame)
    : _data(new Ogre::VertexData()), _eachFrame(eachFrame)
{
    for (const Part& part : parts)
    {
        _data->vertexDeclaration->addElement(0, _size, part.Type, part.Meaning);
        _size += Ogre::VertexElement::getTypeSize(part.Type);
    }
}

VertexStore::~VertexStore() { delete _data; }

// Growing makes a new buffer and copies nothing: whoever asks for more room must write all corners
// again.
void VertexStore::Reserve(size_t count)
{
    if (count <= _room)
        return;
    // A store that is filled each frame gets double, so that small growth does not make a buffer
    // every time: 100 corners ask for 200, or for 100 in a lasting store. 10 in a lasting store
    // become 64.
    _room = std::max<size_t>(_eachFrame ? count * 2 : count, 64);
    _buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(
        _size, _room,
        _eachFrame ? Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE
                   : Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY);
    _data->vertexBufferBinding->setBinding(0, _buffer);
    // This is the room, not what has been written. Indexed draws name their corners themselves;
    // DrawScreen, which has no indices, must put its own count here.
    _data->vertexCount = _room;
}

// Reserve must have made room for first + count corners before. With forgetRest the old content of
// the whole buffer may be dropped, also outside the written range.
void VertexStore::Write(size_t first, size_t count, const void* vertices, bool forgetRest)
{
    if (count > 0)
        _buffer->writeData(first * _size, count * _size, vertices, forgetRest);
}

Gpu::Gpu(App& app, const RendererSettings& settings) : _app(app), _mobile(settings.Mobile)
{
    // Ogre's Root is a singleton, so a process can hold one Gpu at a time.
    if (Ogre::Root::getSingletonPtr())
        throw std::runtime_error("another game of this process draws already");
    // Must exist before Root, which would otherwise make a log manager of its own and not pass
    // through the filter.
    _log = std::make_unique<Ogre::LogManager>();
    _filter = std::make_unique<LogFilter>(app);
    _log->createLog("", true, false, true)->addListener(_filter.get());
    std::string failure;
    try
    {
        _root = std::make_unique<Ogre::Root>("", "", "");
        _root->loadPlugin(std::string(TARNWICK_OGRE_PLUGINS "/") +
                          (_mobile ? "RenderSystem_GLES2" : "RenderSystem_GL3Plus"));
        _system = _root->getAvailableRenderers().at(0);
        _root->setRenderSystem(_system);
        // False, because the window is made below with options of its own.
        _root->initialise(false);
        Ogre::NameValuePairList options{{"vsync", "false"}, {"title", "Tarnwick"}};
        if (!settings.WindowHandle.empty())
            options["parentWindowHandle"] = settings.WindowHandle;
        _ogreWindow = _root->createRenderWindow("Tarnwick", static_cast<unsigned>(settings.Width),
                                                static_cast<unsigned>(settings.Height), false, &options);
        // Frames are swapped by Show alone.
        _ogreWindow->setAutoUpdated(false);
    }
    catch (const Ogre::Exception& error)
    {
        failure = error.getDescription();
    }
    if (!failure.empty())
    {
        _root.reset(); // not before the exception is gone: it may belong to the plugin that this unloads
        throw std::runtime_error(failure);
    }
    const std::string& device = _system->getCapabilities()->getDeviceName();
    // These are the names by which Mesa's software rasterisers report themselves.
    _isSoftware = device.find("llvmpipe") != std::string::npos || device.find("softpipe") != std::string::npos;
    _window.Target = _ogreWindow;
    _window.Width = settings.Width, _window.Height = settings.Height;
    _window.View = std::make_unique<Ogre::Viewport>(nullptr, _ogreWindow, 0, 0, 1, 1, 0);

    // Phones promise 128 vectors for all values of a vertex shader; the scene takes some of them.
    int vectors = _mobile ? 128 : 1024;
    // A phone that promises 200 vectors gets 200, one that promises 4096 gets 1024; one that
    // promises fewer than 128 is still taken to have 128.
    if (int promised = _system->getCapabilities()->getVertexProgramConstantFloatCount(); _mobile && promised > vectors)
        vectors = std::min(promised, 1024);
    // 36 vectors are kept back for values other than slots: of 128, 92 remain to be shared out,
    // RowsPerSlot to each. Compile puts the result into every shader as SLOT_ROWS, so it must be
    // fixed before the first one.
    _slotCount = std::min((vectors - 36) / RowsPerSlot, 120);

    Colour32 white{255, 255, 255, 255};
    _white = Texture::Make(1, 1, &white);
    _screen = std::make_unique<VertexStore>(
        std::initializer_list<VertexStore::Part>{{Ogre::VET_FLOAT2, Ogre::VES_POSITION}}, false);
    _screen->Reserve(3);
    // One triangle that reaches beyond the picture. Its long edge runs through (1, 1), so the
    // whole square from -1 to 1 is covered without a seam in the middle.
    const float corners[] = {-1, -1, -1, 3, 3, -1};
    _screen->Write(0, 3, corners);
    for (Sampling sampling :
         {Sampling::Smooth, Sampling::Nearest, Sampling::SmoothRepeating, Sampling::NearestRepeating, Sampling::Shadow})
    {
        bool repeats = sampling == Sampling::SmoothRepeating || sampling == Sampling::NearestRepeating;
        // Phones get no comparing sampler below, and smoothing would then mix the depths
        // themselves instead of the answers to the comparison.
        bool sharp = sampling == Sampling::Nearest || sampling == Sampling::NearestRepeating ||
                     (_mobile && sampling == Sampling::Shadow);
        Ogre::SamplerPtr sampler = Ogre::TextureManager::getSingleton().createSampler();
        sampler->setAddressingMode(repeats ? Ogre::TAM_WRAP : Ogre::TAM_CLAMP);
        Ogre::FilterOptions filter = sharp ? Ogre::FO_POINT : Ogre::FO_LINEAR;
        // Smaller versions are read only by the smooth repeating sampler, matching Of, which makes
        // them only for such textures.
        sampler->setFiltering(filter, filter, repeats && !sharp ? Ogre::FO_POINT : Ogre::FO_NONE);
        if (sampling == Sampling::Shadow && !_mobile)
        {
            sampler->setCompareEnabled(true);
            sampler->setCompareFunction(Ogre::CMPF_LESS_EQUAL);
        }
        _samplers[sampling] = sampler;
    }
}

// All that the library made must go before Root. Textures elsewhere may still hold their surfaces,
// so these are emptied here by way of the weak list; their destructors then find nothing left to
// remove.
Gpu::~Gpu()
{
    for (const std::weak_ptr<Surface>& picture : _pictures)
        if (std::shared_ptr<Surface> alive = picture.lock())
        {
            alive->View.reset();
            if (alive->Picture)
                Ogre::TextureManager::getSingleton().remove(alive->Picture->getHandle());
            alive->Picture.reset();
        }
    _white.reset();
    _window.View.reset();
    _shaders.clear();
    _samplers.clear();
    _screen.reset();
    _indexData.indexBuffer.reset();
    _indices.reset();
    _root.reset();
}

void Gpu::Resize(int width, int height)
{
    _ogreWindow->resize(static_cast<unsigned>(width), static_cast<unsigned>(height));
    _window.Width = width, _window.Height = height;
    // The view is kept in shares of the window; its pixels have to be worked out anew from the new
    // size.
    _window.View->_updateDimensions();
}

// 0 switches waiting off; the interval itself is still set to 1, as it must not fall below that.
void Gpu::SetVSync(int interval)
{
    _ogreWindow->setVSyncInterval(static_cast<unsigned>(std::max(1, interval)));
    _ogreWindow->setVSyncEnabled(interval > 0);
}

// On real devices the frame is shown at once. On a software rasteriser only `other` is begun here,
// and the swap is left to a later call of Show.
void Gpu::Finish(Surface& other)
{
    _waits = true;
    if (!_isSoftware)
        return Show();
    // It begins with a surface when the next one is asked for.
    Into(other);
    Clear(nullptr, true);
}

void Gpu::Show()
{
    // Makes a second call for the same frame harmless: only the first after Finish swaps.
    if (!std::exchange(_waits, false))
        return;
    _system->_endFrame();
    _bound = false;
    _ogreWindow->swapBuffers();
}

// The running number keeps names unique, as the texture manager demands within a group.
std::unique_ptr<Surface> Gpu::MakeSurface(int width, int height, bool onlyDepth, int samples)
{
    auto surface = std::make_unique<Surface>();
    surface->Picture = Ogre::TextureManager::getSingleton().createManual(
        "surface" + std::to_string(++_surfaces), group, Ogre::TEX_TYPE_2D, static_cast<unsigned>(width),
        static_cast<unsigned>(height), 0, onlyDepth ? Ogre::PF_DEPTH16 : Ogre::PF_BYTE_RGBA, Ogre::TU_RENDERTARGET,
        nullptr, false, static_cast<unsigned>(samples));
    surface->Target = surface->Picture->getBuffer()->getRenderTarget();
    surface->Target->setAutoUpdated(false);
    // The picture is itself the depth here, so no further depth buffer is to be attached.
    if (onlyDepth)
        surface->Target->setDepthBufferPool(Ogre::DepthBuffer::POOL_NO_DEPTH);
    surface->View = std::make_unique<Ogre::Viewport>(nullptr, surface->Target, 0, 0, 1, 1, 0);
    surface->Width = width, surface->Height = height;
    return surface;
}

// Null stands for the white point, so shaders always have a picture to read. The reference lasts
// as long as the texture keeps its surface: a change of size replaces it on the next call.
Surface& Gpu::Of(const std::shared_ptr<Texture>& asked)
{
    const std::shared_ptr<Texture>& texture = asked ? asked : _white;
    auto surface = std::static_pointer_cast<Surface>(texture->OnGpu);
    if (surface && surface->Picture && surface->Version == texture->Version())
        return *surface;
    if (surface && (surface->Width != texture->Width() || surface->Height != texture->Height()))
        surface.reset();
    // Picture is also empty where an earlier Gpu has been destroyed while the texture lived on;
    // then everything is made anew.
    if (!surface || !surface->Picture)
    {
        // Targets have four samples, except on phones and for large ones in software: 512 × 512 is
        // 262,144 points and keeps them, 640 × 480 is 307,200 and does not.
        if (texture->IsTarget())
            surface = MakeSurface(texture->Width(), texture->Height(), false,
                                  _mobile || (_isSoftware && texture->Width() * texture->Height() > 300'000) ? 0 : 4);
        else
        {
            surface = std::make_shared<Surface>();
            bool small = texture->Repeats && texture->Filtering == Texture::Filter::Smooth;
            surface->Picture = Ogre::TextureManager::getSingleton().createManual(
                "picture" + std::to_string(++_surfaces), group, Ogre::TEX_TYPE_2D,
                static_cast<unsigned>(texture->Width()), static_cast<unsigned>(texture->Height()),
                small ? Ogre::MIP_UNLIMITED : 0, Ogre::PF_BYTE_RGBA,
                small ? Ogre::TU_DYNAMIC_WRITE_ONLY | Ogre::TU_AUTOMIPMAP : Ogre::TU_DYNAMIC_WRITE_ONLY);
            surface->Width = texture->Width(), surface->Height = texture->Height();
        }
        texture->OnGpu = surface;
        // Only weak references are kept, so the list does not prolong any surface's life; clearing
        // out here keeps it from growing without end.
        std::erase_if(_pictures, [](const auto& picture) { return picture.expired(); });
        _pictures.push_back(surface);
    }
    // Targets get their content by being drawn into, so nothing is uploaded for them.
    if (!texture->IsTarget())
    {
        // The library only reads from it.
        Ogre::PixelBox pixels(static_cast<unsigned>(texture->Width()), static_cast<unsigned>(texture->Height()), 1,
                              Ogre::PF_BYTE_RGBA, const_cast<Colour32*>(texture->Pixels().data()));
        surface->Picture->getBuffer()->blitFromMemory(pixels);
    }
    surface->Version = texture->Version();
    return *surface;
}

// Needs a surface with a Picture; the window's own has none.
std::shared_ptr<Texture> Gpu::Read(Surface& surface)
{
    std::vector<Colour32> pixels(static_cast<size_t>(surface.Width) * static_cast<size_t>(surface.Height));
    Ogre::PixelBox box(static_cast<unsigned>(surface.Width), static_cast<unsigned>(surface.Height), 1,
                       Ogre::PF_BYTE_RGBA, pixels.data());
    surface.Picture->getBuffer()->blitToMemory(box);
    return Texture::Make(surface.Width, surface.Height, pixels.data());
}

std::string Gpu::source(const std::string& name)
{
    std::optional<std::string> text = _app.Resources.Text("shaders/" + name, ".glsl");
    if (!text)
        throw std::runtime_error("there is no shader '" + name + "'");
    return *text;
}

// The entry is made before compiling. If that fails, it stays as an empty pair: the error is
// logged once, not each frame, and Use recognises the pair and draws nothing.
ShaderPair& Gpu::Shader(const std::string& name, const std::string& options)
{
    auto [place, isNew] = _shaders.try_emplace(name + " " + options);
    if (isNew)
    {
        try
        {
            place->second = compile(name, options);
        }
        catch (const std::exception& error)
        {
            _app.Log.Error(std::string("What this shader draws stays away: ") + error.what());
        }
    }
    return place->second;
}

ShaderPair Gpu::compile(const std::string& name, const std::string& options)
{
    ShaderPair pair;
    std::string words;
    for (size_t at = 0; at < options.size();)
    {
        // The last word ends at the end of the text. Two spaces in a row give an empty word, which
        // is skipped.
        size_t end = std::min(options.find(' ', at), options.size());
        if (end > at)
            words += "#define " + options.substr(at, end - at) + "\n";
        at = end + 1;
    }
    const std::string common = source("Common"), own = source(name);
    for (int stage = 0; stage < 2; ++stage)
    {
        // The version has to be the first line of GLSL, ahead of all definitions.
        std::string text = _mobile ? "#version 100\n#define MOBILE\n" : "#version 330 core\n";
        text += stage == 0 ? "#define VERTEX\n" : "#define FRAGMENT\n";
        text += "#define SLOT_ROWS " + std::to_string(_slotCount * RowsPerSlot) + "\n" + words + common + own;
        Ogre::HighLevelGpuProgramPtr program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(
            name + " " + options + (stage == 0 ? " vertex" : " fragment"), group, _mobile ? "glsles" : "glsl",
            stage == 0 ? Ogre::GPT_VERTEX_PROGRAM : Ogre::GPT_FRAGMENT_PROGRAM);
        program->setSource(text);
        program->load();
        if (program->hasCompileError() || !program->isSupported())
            throw std::runtime_error("'" + name + "' does not compile");
        pair.Programs[stage] = program;
        pair.Values[stage] = program->createParameters();
        for (int value = 0; value < ValueCount; ++value)
            for (int i = 0; i < std::max(1, valueCounts[value]); ++i)
            {
                const Ogre::GpuConstantDefinition* found = pair.Values[stage]->_findNamedConstantDefinition(
                    valueNames[value] + (valueCounts[value] ? std::to_string(i) : ""));
                // -1 marks a value that this stage does not use; Set skips it. The entry is kept
                // all the same, so that the index remains the number in the name.
                pair.Places[stage][value].push_back(found ? static_cast<int>(found->physicalIndex) : -1);
            }
        // Ties "picture0" to "picture3" to the units of the same number, which Put fills.
        for (int unit = 0; unit < 4; ++unit)
            if (std::string picture = "picture" + std::to_string(unit);
                pair.Values[stage]->_findNamedConstantDefinition(picture))
                pair.Values[stage]->setNamedConstant(picture, unit);
    }
    return pair;
}

void Gpu::Into(Surface& surface, const Rect& part)
{
    _into = &surface;
    Ogre::Viewport& view = *surface.View;
    if (view.getLeft() != part.X || view.getTop() != part.Y || view.getWidth() != part.Width ||
        view.getHeight() != part.Height)
        view.setDimensions(part.X, part.Y, part.Width, part.Height);
    _system->_setViewport(&view);
    _flipsY = surface.Target->requiresTextureFlipping();
    // Makes the next Use bind its shader again and hand it the SceneValues, which may differ for
    // another surface.
    _shader = nullptr;
}

// For a surface with several samples this resolves them into the Picture that shaders read.
void Gpu::Done(Surface& surface) { surface.Target->swapBuffers(); }

void Gpu::Clear(const Colour* colour, bool depth)
{
    // The stencil shares its memory with the depth: sparing it would make a plain fill read every point first.
    Ogre::ColourValue value =
        colour ? Ogre::ColourValue(colour->R, colour->G, colour->B, colour->A) : Ogre::ColourValue::Black;
    _system->clearFrameBuffer((colour ? static_cast<unsigned>(Ogre::FBT_COLOUR) : 0u) |
                                  (depth ? static_cast<unsigned>(Ogre::FBT_DEPTH | Ogre::FBT_STENCIL) : 0u),
                              value);
}

// Ogre takes edges, not sizes: X 10, Y 20, Width 30, Height 40 become 10, 20, 40, 60. Null lifts
// the limit.
void Gpu::Clip(const Rect* pixels)
{
    if (!pixels)
        _system->setScissorTest(false);
    else
        _system->setScissorTest(true, Ogre::Rect(static_cast<int>(pixels->X), static_cast<int>(pixels->Y),
                                                 static_cast<int>(pixels->X + pixels->Width),
                                                 static_cast<int>(pixels->Y + pixels->Height)));
}

void Gpu::Use(ShaderPair& shader, const DrawState& state)
{
    // Empty after a failed compile. Without a current shader, Set and Draw do nothing until the
    // next Use.
    if (!shader.Programs[1])
    {
        _shader = nullptr;
        return;
    }
    if (_shader != &shader)
    {
        _shader = &shader;
        for (const Ogre::GpuProgramPtr& program : shader.Programs)
            _system->bindGpuProgram(program->_getBindingDelegate());
        // Other values stay in each pair as last set, but those of the scene are written anew with
        // every change of shader.
        if (!SceneValues.empty())
            Set(Scene, SceneValues.data(), SceneValues.size() / 4);
    }
    // Starts out as plain overwriting. Added keeps the source in full and sums it with what is
    // there, alpha included.
    Ogre::ColourBlendState blend;
    if (state.Blend == Material::Blending::Mixed)
    {
        // Alpha holds how much a point glows: what lies behind something glows less.
        blend.sourceFactor = Ogre::SBF_SOURCE_ALPHA, blend.destFactor = Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
        // The source's own alpha is not added: a glow of 0.8 behind something with alpha 0.25
        // becomes 0.6.
        blend.sourceFactorAlpha = Ogre::SBF_ZERO, blend.destFactorAlpha = Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
    }
    else if (state.Blend == Material::Blending::Added)
        blend.destFactor = blend.destFactorAlpha = Ogre::SBF_ONE;
    _system->setColourBlendState(blend);
    _system->_setDepthBufferParams(state.DepthTest, state.DepthWrite);
    _system->_setCullingMode(state.BothSides ? Ogre::CULL_NONE : Ogre::CULL_ANTICLOCKWISE);
    _bound = false;
}

void Gpu::Set(Value value, const float* numbers, size_t vectors)
{
    if (!_shader)
        return; // whoever picks the first one sets it again
    for (int stage = 0; stage < 2; ++stage)
    {
        const std::vector<int>& places = _shader->Places[stage][value];
        // A list has one place and takes all vectors in one block; numbered values take one vector
        // each. Fewer vectors than names are allowed and leave the later ones unchanged.
        const size_t each = places.size() == 1 ? vectors : 1;
        for (size_t i = 0; i < places.size() && i < vectors; ++i)
            if (places[i] >= 0)
                _shader->Values[stage]->_writeRawConstants(static_cast<size_t>(places[i]), numbers + i * 4, each * 4);
    }
    // The numbers have changed only in the parameters so far; the next Draw must pass them on.
    _bound = false;
}

void Gpu::Put(int unit, Surface& surface, Sampling sampling)
{
    _system->_setTexture(static_cast<size_t>(unit), true, surface.Picture);
    _system->_setSampler(static_cast<size_t>(unit), *_samplers[sampling]);
}

void Gpu::Put(int unit, const std::shared_ptr<Texture>& texture)
{
    const bool repeats = texture && texture->Repeats, sharp = texture && texture->Filtering == Texture::Filter::Nearest;
    Put(unit, Of(texture),
        repeats ? (sharp ? Sampling::NearestRepeating : Sampling::SmoothRepeating)
                : (sharp ? Sampling::Nearest : Sampling::Smooth));
}

void Gpu::SetIndices(const std::vector<uint32_t>& indices)
{
    // Grows by half as much again, with at least 4096: 4000 indices make room for 6000. Each call
    // replaces the former indices, so draws that rely on those must come first.
    if (!_indices || _indices->getNumIndexes() < indices.size())
        _indices = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
            Ogre::HardwareIndexBuffer::IT_32BIT, std::max<size_t>(indices.size() * 3 / 2, 4096),
            Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE);
    if (!indices.empty())
        _indices->writeData(0, indices.size() * sizeof(uint32_t), indices.data(), true);
    _indexData.indexBuffer = _indices;
}

void Gpu::Draw(const VertexStore& vertices, size_t firstIndex, size_t count)
{
    if (count == 0 || !_shader)
        return;
    // Several draws in a row with unchanged values bind them just once.
    if (!_bound)
    {
        _system->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, _shader->Values[0], Ogre::GPV_ALL);
        _system->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, _shader->Values[1], Ogre::GPV_ALL);
        _bound = true;
    }
    Ogre::RenderOperation operation;
    operation.vertexData = vertices.Data();
    operation.indexData = &_indexData;
    // The screen's triangle is the only store drawn without indices.
    operation.useIndexes = &vertices != _screen.get();
    operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
    _indexData.indexStart = firstIndex;
    _indexData.indexCount = count;
    _system->_render(operation);
    ++Counted.DrawCalls;
    Counted.Triangles += static_cast<int>(count / 3);
}

void Gpu::DrawScreen()
{
    // Reserve has rounded the 3 corners up to 64 and noted that as the count; without indices, all
    // 64 would be drawn. The 3 given to Draw serves only its check and the counters.
    _screen->Data()->vertexCount = 3;
    Draw(*_screen, 0, 3);
}

} // namespace tarnwick
