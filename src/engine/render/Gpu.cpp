#include "engine/render/Gpu.h"
#include "engine/base/Files.h"
#include "engine/render/Device.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// The drawing thread. Never deleted, because the graphics library may end the program from it.
Worker& drawingThread()
{
    static Worker& thread = *new Worker;
    return thread;
}

/// The tasks of the drawing thread, in order, except for those that Gpu::Hold keeps back.
class Orders
{
public:
    void Post(Worker::Task task)
    {
        if (_holds && !IsAhead)
            _held.push_back(std::move(task));
        else
            _thread.Post(std::move(task));
    }
    /// For tasks that free something that held tasks may still use.
    void PostLast(Worker::Task task)
    {
        const bool wasAhead = std::exchange(IsAhead, false);
        Post(std::move(task));
        IsAhead = wasAhead;
    }
    /// Call this after posting a task that owns this much data. Waits for the tasks of this frame if they own a lot:
    /// when a large level appears, the copies of all its vertices would otherwise exist at once.
    void CountData(size_t bytes)
    {
        constexpr size_t most = 4 << 20;
        _bytes += bytes;
        if (_bytes < most)
            return;
        _bytes = 0;
        Do([] {});
    }
    void EndFrame()
    {
        _bytes = 0;
        Send();
    }
    /// Waits for this task and for all posted tasks that are not held back.
    void Do(const Worker::Task& task) { _thread.Do(task); }
    void Send() { _thread.Send(); }
    void Hold() { _holds = true; }
    void Release()
    {
        _holds = false;
        for (Worker::Task& task : _held)
            _thread.Post(std::move(task));
        _held.clear();
        _thread.Send();
    }
    std::vector<std::exception_ptr> TakeFailures() { return _thread.TakeFailures(); }

    bool IsAhead = false;

private:
    std::vector<Worker::Task> _held;
    bool _holds = false;
    size_t _bytes = 0;
    Worker& _thread = drawingThread();
};

/// Exists while something draws, because the graphics library allows only one user per process. The library may also
/// end the program from its own thread, for example when the screen is gone. The object is therefore never destroyed at
/// exit, since the game may be waiting in it.
std::unique_ptr<Orders>& drawing = *new std::unique_ptr<Orders>;

template <class T>
std::vector<T> copied(const T* first, size_t count)
{
    return std::vector<T>(first, first + count);
}
} // namespace

// --- What the thread holds for others ---

Surface::Surface() : Own(std::make_shared<Content>()) {}

Surface::~Surface() { End(); }

void Surface::End()
{
    if (Own && drawing)
        drawing->PostLast([own = Own] { own->End(); });
    Own = nullptr;
}

VertexStore::VertexStore(std::initializer_list<Part> parts, bool eachFrame)
    : _own(std::make_shared<Content>()), _eachFrame(eachFrame)
{
    for (const Part& part : parts)
        _size += Ogre::VertexElement::getTypeSize(part.Type);
    drawing->Post(
        [own = _own, parts = copied(parts.begin(), parts.size())]
        {
            own->Data = std::make_unique<Ogre::VertexData>();
            for (const Part& part : parts)
            {
                own->Data->vertexDeclaration->addElement(0, own->Size, part.Type, part.Meaning);
                own->Size += Ogre::VertexElement::getTypeSize(part.Type);
            }
        });
}

VertexStore::~VertexStore()
{
    drawing->PostLast([own = _own] { own->Buffer.reset(), own->Data.reset(); });
}

void VertexStore::Reserve(size_t count)
{
    if (count <= _room)
        return;
    _room = std::max<size_t>(_eachFrame ? count * 2 : count, 64);
    drawing->Post([own = _own, room = _room, eachFrame = _eachFrame] { Device::Reserve(*own, room, eachFrame); });
}

void VertexStore::Write(size_t first, size_t count, const void* vertices, bool forgetRest)
{
    if (count == 0)
        return;
    drawing->Post([own = _own, first, bytes = copied(static_cast<const uint8_t*>(vertices), count * _size), forgetRest]
                  { own->Buffer->writeData(first * own->Size, bytes.size(), bytes.data(), forgetRest); });
    drawing->CountData(count * _size);
}

// --- The window ---

void Gpu::StartThread()
{
    drawingThread().Do([] {}); // a thread gets its heap when it first frees or allocates something, such as this task
}

Gpu::Gpu(App& app, const RendererSettings& settings) : _app(app), _mobile(settings.Mobile)
{
    if (drawing)
        throw std::runtime_error("another game in this process is already drawing");
    drawing = std::make_unique<Orders>();
    try
    {
        drawing->Do([&] { _device = std::make_unique<Device>(settings); });
    }
    catch (...)
    {
        drawing = nullptr;
        throw;
    }
    _window.Own = _device->Window;
    _window.Width = settings.Width, _window.Height = settings.Height;
    _isSoftware = _device->IsSoftware;
    _hasFineEdges = _device->HasFineEdges;
    _slotCount = _device->SlotCount;
    Colour32 white{255, 255, 255, 255};
    _white = Texture::Make(1, 1, &white);
}

Gpu::~Gpu()
{
    for (const std::weak_ptr<Surface>& picture : _pictures)
        if (std::shared_ptr<Surface> alive = picture.lock())
            alive->End();
    _white.reset();
    _window.Own = nullptr;
    Wait();
    complain(); // errors may belong to the library, which is unloaded next
    drawing->Do(
        [this]
        {
            _shaders.clear();
            _device.reset();
        });
    drawing = nullptr;
}

void Gpu::Resize(int width, int height)
{
    drawing->Post([this, width, height] { _device->Resize(width, height); });
    _window.Width = width, _window.Height = height;
}

void Gpu::SetVSync(int interval)
{
    drawing->Post([this, interval] { _device->SetVSync(interval); });
}

void Gpu::Finish(bool isShownAtOnce)
{
    drawing->Post([this, isShownAtOnce] { _device->Finish(isShownAtOnce); });
    // Posted separately; otherwise, the game would wait forever for a frame that failed.
    drawing->Post(
        [this]
        {
            ++_framesDone;
            _framesDone.notify_all();
        });
    drawing->EndFrame();
    ++_frames;
    giveBack();
    // A graphics chip draws while the game waits for the screen anyway. Working a frame ahead would only delay the
    // response to the player's input.
    const int64_t least = _isSoftware ? _frames - 1 : _frames;
    for (int64_t done; (done = _framesDone) < least;)
        _framesDone.wait(done);
    complain();
}

void Gpu::Show()
{
    drawing->Post([this] { _device->Show(); });
}

void Gpu::Paint()
{
    if (_isSoftware)
        drawing->Post([this] { _device->Paint(); });
}

void Gpu::Hold()
{
    if (!_isSoftware)
        return;
    Paint();
    drawing->Send();
    drawing->Hold();
}

void Gpu::Precede(bool precedes) { drawing->IsAhead = precedes; }

void Gpu::Release() { drawing->Release(); }

void Gpu::Wait()
{
    Release();
    drawing->Do([] {});
}

/// Logs errors of the drawing thread here, because the log belongs to this thread.
void Gpu::complain()
{
    for (const std::string& complaint : _device->TakeComplaints())
        _app.Log.Warning(complaint);
    for (const std::exception_ptr& failure : drawing->TakeFailures())
        try
        {
            std::rethrow_exception(failure);
        }
        catch (...)
        {
            _app.LogFailure();
        }
}

// --- Surfaces and pictures ---

std::unique_ptr<Surface> Gpu::MakeSurface(int width, int height, bool onlyDepth, int samples)
{
    auto surface = std::make_unique<Surface>();
    surface->Width = width, surface->Height = height;
    drawing->Do(
        [&]
        {
            _device->MakeSurface(*surface->Own, width, height, onlyDepth, samples);
            surface->IsFlipped = surface->Own->Target->requiresTextureFlipping();
        });
    return surface;
}

std::shared_ptr<Surface> Gpu::makePicture(int width, int height, bool hasSmaller)
{
    auto surface = std::make_shared<Surface>();
    surface->Width = width, surface->Height = height;
    drawing->Post([this, own = surface->Own, width, height, hasSmaller]
                  { _device->MakePicture(*own, width, height, hasSmaller); });
    return surface;
}

/// Frees pictures that were not requested for a minute. Render targets and sheets are kept, because their content
/// exists only once.
void Gpu::giveBack()
{
    constexpr double secondsBetweenLooks = 1, aMinute = 60;
    const double now = _app.Time.UnscaledNow;
    if (now < _lookedAt + secondsBetweenLooks)
        return;
    _lookedAt = now;
    for (const std::weak_ptr<Surface>& picture : _pictures)
        if (const std::shared_ptr<Surface> alive = picture.lock();
            alive && alive->AskedAt >= 0 && now > alive->AskedAt + aMinute)
            alive->End();
}

void Gpu::keep(Texture& texture, const std::shared_ptr<Surface>& surface)
{
    texture.OnGpu = surface;
    surface->AskedAt = texture.IsTarget() || dynamic_cast<Sheet*>(&texture) ? -1 : _app.Time.UnscaledNow;
    std::erase_if(_pictures, [](const auto& picture) { return picture.expired(); });
    _pictures.push_back(surface);
}

namespace
{
bool hasSmaller(const Texture& texture) { return texture.Repeats && texture.Filtering == Texture::Filter::Smooth; }

/// Returns the picture at half its width and height, with averaged colours.
std::vector<Colour32> halved(const std::vector<Colour32>& pixels, size_t width, size_t height)
{
    const size_t across = std::max<size_t>(1, width / 2), down = std::max<size_t>(1, height / 2);
    std::vector<Colour32> half(across * down);
    const size_t right = width > 1 ? 1 : 0, below = height > 1 ? width : 0;
    for (size_t y = 0; y < down; ++y)
        for (size_t x = 0; x < across; ++x)
        {
            const Colour32* from = &pixels[y * 2 * width + x * 2];
            const Colour32 &a = from[0], &b = from[right], &c = from[below], &d = from[below + right];
            const auto mean = [](int sum) { return static_cast<uint8_t>((sum + 2) / 4); };
            half[y * across + x] = {mean(a.R + b.R + c.R + d.R), mean(a.G + b.G + c.G + d.G),
                                    mean(a.B + b.B + c.B + d.B), mean(a.A + b.A + c.A + d.A)};
        }
    return half;
}

/// Called on the drawing thread. Writes a whole picture, including its smaller copies. If the library created those,
/// they would count as drawn, and a software driver waits for all painting whenever a drawn picture is read.
void write(Ogre::Texture& picture, std::vector<Colour32> pixels)
{
    size_t across = picture.getWidth(), down = picture.getHeight();
    for (size_t level = 0;; ++level)
    {
        picture.getBuffer(0, level)->blitFromMemory(Ogre::PixelBox(
            static_cast<unsigned>(across), static_cast<unsigned>(down), 1, Ogre::PF_BYTE_RGBA, pixels.data()));
        if (level == picture.getNumMipmaps())
            return;
        pixels = halved(pixels, across, down);
        across = std::max<size_t>(1, across / 2), down = std::max<size_t>(1, down / 2);
    }
}
} // namespace

/// Replaces a part of a picture. The new pixels are in rows of length `across`.
void Gpu::fill(Surface& surface, const Sheet::Part& part, const Colour32* pixels, int across)
{
    std::vector<Colour32> own;
    own.reserve(static_cast<size_t>(part.Area()));
    for (int row = 0; row < part.Height; ++row, pixels += across)
        own.insert(own.end(), pixels, pixels + part.Width);
    drawing->Post(
        [own = surface.Own, part, pixels = std::move(own)]() mutable
        {
            const auto x = static_cast<unsigned>(part.X), y = static_cast<unsigned>(part.Y),
                       width = static_cast<unsigned>(part.Width), height = static_cast<unsigned>(part.Height);
            own->Picture->getBuffer()->blitFromMemory(
                Ogre::PixelBox(width, height, 1, Ogre::PF_BYTE_RGBA, pixels.data()),
                Ogre::Box(x, y, x + width, y + height));
        });
}

Surface& Gpu::of(Sheet& sheet)
{
    auto surface = std::static_pointer_cast<Surface>(sheet.OnGpu);
    const bool isNew = !surface || !surface->Own;
    if (isNew)
        keep(sheet, surface = makePicture(sheet.Across, sheet.Down, false));
    for (const Sheet::Part& part : sheet.TakeChanges(isNew))
        fill(*surface, part, sheet.Row(part.Y) + part.X, sheet.Across);
    return *surface;
}

Surface& Gpu::Of(const std::shared_ptr<Texture>& asked)
{
    const std::shared_ptr<Texture>& texture = asked ? asked : _white;
    if (auto* sheet = dynamic_cast<Sheet*>(texture.get()))
        return of(*sheet);
    auto surface = std::static_pointer_cast<Surface>(texture->OnGpu);
    if (surface && surface->AskedAt >= 0)
        surface->AskedAt = _app.Time.UnscaledNow;
    if (surface && surface->Own && surface->Version == texture->Version())
        return *surface;
    const int width = texture->Width(), height = texture->Height();
    if (!surface || !surface->Own || surface->Width != width || surface->Height != height)
    {
        if (texture->IsTarget())
            surface = MakeSurface(width, height, false, _mobile || (_isSoftware && width * height > 300'000) ? 0 : 4);
        else
            surface = makePicture(width, height, hasSmaller(*texture));
        keep(*texture, surface);
    }
    if (!texture->IsTarget())
    {
        // Pictures from files are unpacked by the thread that needs their pixels, and only for as long as needed.
        drawing->Post([own = surface->Own, width, height, packed = texture->Packed(),
                       pixels = texture->Packed() ? std::vector<Colour32>() : texture->Pixels()]() mutable
                      { write(*own->Picture, packed ? Texture::Unpack(*packed, width, height) : std::move(pixels)); });
    }
    surface->Version = texture->Version();
    return *surface;
}

std::shared_ptr<Texture> Gpu::Read(Surface& surface)
{
    std::vector<Colour32> pixels(static_cast<size_t>(surface.Width) * static_cast<size_t>(surface.Height));
    const Ogre::PixelBox box(static_cast<unsigned>(surface.Width), static_cast<unsigned>(surface.Height), 1,
                             Ogre::PF_BYTE_RGBA, pixels.data());
    Release();
    drawing->Do([&] { surface.Own->Picture->getBuffer()->blitToMemory(box); });
    return Texture::Make(surface.Width, surface.Height, pixels.data());
}

// --- Shaders ---

std::string Gpu::source(const std::string& name)
{
    std::optional<std::string> text = _app.Resources.Text("shaders/" + name, ".glsl");
    if (!text)
        throw std::runtime_error("there is no shader '" + name + "'");
    return *text;
}

ShaderPair& Gpu::Shader(const std::string& name, const std::string& options)
{
    auto [place, isNew] = _shaders.try_emplace(name + " " + options);
    if (isNew)
    {
        try
        {
            const std::string text = source("Common") + source(name);
            drawing->Do([&, &pair = place->second] { pair = _device->Compile(name, options, text); });
        }
        catch (const std::exception& error)
        {
            _app.Log.Error(std::string("A shader cannot be used, so nothing is drawn with it: ") + error.what());
        }
    }
    return place->second;
}

// --- Drawing ---

void Gpu::Into(Surface& surface, const Rect& part)
{
    _into = &surface;
    _shader = nullptr;
    drawing->Post([this, own = surface.Own, part] { _device->Into(*own, part); });
    drawing->Send();
}

float Gpu::FlipY() const { return _into->IsFlipped ? -1.0f : 1.0f; }

void Gpu::Done(Surface& surface)
{
    drawing->Post([own = surface.Own] { own->Target->swapBuffers(); });
}

void Gpu::Clear(const Colour* colour, bool depth)
{
    drawing->Post([this, colour = colour ? std::optional(*colour) : std::nullopt, depth]
                  { _device->Clear(colour ? &*colour : nullptr, depth); });
}

void Gpu::Clip(const Rect* pixels)
{
    drawing->Post([this, pixels = pixels ? std::optional(*pixels) : std::nullopt]
                  { _device->Clip(pixels ? &*pixels : nullptr); });
}

void Gpu::Use(ShaderPair& shader, const DrawState& state)
{
    const bool isNew = _shader != &shader;
    _shader = shader.Programs[1] ? &shader : nullptr;
    if (!_shader)
        return;
    drawing->Post([this, &shader, state] { _device->Use(shader, state); });
    if (isNew && !SceneValues.empty())
        Set(Scene, SceneValues.data(), SceneValues.size() / 4);
}

void Gpu::Set(Value value, const float* numbers, size_t vectors)
{
    if (_shader) // the caller sets it again after choosing a shader
        drawing->Post([this, &shader = *_shader, value, numbers = copied(numbers, vectors * 4)]
                      { _device->Set(shader, value, numbers); });
}

void Gpu::Put(int unit, Surface& surface, Sampling sampling)
{
    drawing->Post([this, unit, own = surface.Own, sampling] { _device->Put(unit, *own, sampling); });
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
    drawing->Post([this, indices] { _device->SetIndices(indices); });
}

void Gpu::Draw(const VertexStore& vertices, size_t firstIndex, size_t count)
{
    if (count == 0 || !_shader)
        return;
    drawing->Post([this, &shader = *_shader, own = vertices.Own(), firstIndex, count]
                  { _device->Draw(shader, *own, firstIndex, count); });
    ++Counted.DrawCalls;
    Counted.Triangles += static_cast<int>(count / 3);
}

void Gpu::DrawScreen()
{
    if (!_shader)
        return;
    drawing->Post([this, &shader = *_shader] { _device->DrawScreen(shader); });
    ++Counted.DrawCalls;
    ++Counted.Triangles;
}

} // namespace tarnwick
