#pragma once
#include "engine/base/Matrix.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Overlay.h"
#include "engine/world/Callback.h"
#include "engine/world/System.h"
#include <span>
#include <string>

namespace tarnwick
{

class App;

enum class ShadowQuality
{
    None,
    Hard,
    Soft
};

enum class EdgeQuality
{
    /// Not smoothed.
    Plain,
    /// Smoothed afterwards.
    Smooth,
    /// Drawn at a higher resolution than the screen. This costs little on a phone, but a lot with a software
    /// rasteriser.
    Fine
};

/// A level of the quality settings. Higher levels cost more.
struct QualityLevel
{
    /// Stored in the player's settings.
    std::string Name;
    ShadowQuality Shadows;
    EdgeQuality Edges;
    bool Glows;
    /// If above 1, objects are drawn with less detail, as if they were this many times as far away, and lighting is
    /// computed only per vertex.
    float Spares = 1;
};

/// Settings that a Renderer needs when it is created.
struct RendererSettings
{
    /// The number of the native window as decimal text. Empty to open a new window.
    std::string WindowHandle;
    int Width = 1280, Height = 720;
    /// Uses OpenGL ES 2, as on phones.
    bool Mobile = false;
};

/// Draws the pictures of all cameras into the window, each frame. Only an App with a window has one, and only one App
/// per process can.
class Renderer : public System
{
public:
    /// Starts the drawing thread, if it is not running yet. Otherwise, the first Renderer does.
    static void StartThread();
    /// Throws std::runtime_error if nothing can be drawn here.
    Renderer(App& app, const RendererSettings& settings);
    ~Renderer() override;

    /// While set, frames are not drawn. Meant for games that nobody can watch: their window is hidden, or they run too
    /// fast.
    bool SkipsFrames = false;

    void Resize(int width, int height);
    /// The number of screen refreshes that each picture waits for.
    void SetVSync(int interval);

    /// For a main loop that has this many seconds to spare. If a picture is still being painted and will probably be
    /// finished in that time, this waits for it and shows it at once, instead of during the next frame.
    void Present(double spareSeconds);

    /// Drawn last, over everything else. It stays the same for each frame until it is replaced.
    void SetOverlay(OverlayFrame frame);
    /// For this frame only: draws a flat drawing in the world. Its positions are local x and y (y up), and it is hidden
    /// by objects in front of it.
    void DrawInWorld(const OverlayFrame& frame, const Matrix& at, int layer = 0);
    /// For this frame only: draws one mesh in many places, without shadows.
    void DrawCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                   std::span<const Matrix> places, int layer = 0);

    static const std::vector<QualityLevel>& QualityLevels();
    int Quality() const { return _quality; }
    void SetQuality(int level);

    /// Returns the last frame as it was shown, or the picture that a camera drew into a target.
    std::shared_ptr<Texture> ReadPixels();
    std::shared_ptr<Texture> ReadPixels(const Texture& target);

    /// Statistics of the last frame.
    struct Figures
    {
        int DrawCalls = 0;
        int Triangles = 0;
        double Milliseconds = 0;
    };
    const Figures& LastFrame() const;

    /// Waits until the render thread has done everything that was requested, such as freeing pictures.
    void Wait();

    void OnInput() override;
    void OnDraw() override;
    void OnSceneGone() override;

private:
    class Drawing;
    std::unique_ptr<Drawing> _drawing;
    int _quality = 1;
    int _vsync = 0;
    int _lateFrames = 0, _framesWithoutWaiting = 0;
};

} // namespace tarnwick
