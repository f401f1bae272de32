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
    /// Steps and all.
    Plain,
    /// Smoothed afterwards.
    Smooth,
    /// Drawn finer than the screen: costs a phone little, a software rasteriser much.
    Fine
};

/// An ordered step of the settings; higher ones cost more.
struct QualityLevel
{
    /// Saved with the player's settings.
    std::string Name;
    ShadowQuality Shadows;
    EdgeQuality Edges;
    bool Glows;
    /// Above 1, things are drawn with less, as if they were so many times as far away, and light is worked out at
    /// corners alone.
    float Spares = 1;
};

/// What a Renderer has to know when it begins.
struct RendererSettings
{
    /// The number of the native window as decimal text; empty opens a window of its own.
    std::string WindowHandle;
    int Width = 1280, Height = 720;
    /// As phones have it: OpenGL ES 2.
    bool Mobile = false;
};

/// Draws what the cameras see into the window, each frame. Only an App with a window has one, and only one App of a
/// process.
class Renderer : public System
{
public:
    /// Throws std::runtime_error when nothing can be drawn here.
    Renderer(App& app, const RendererSettings& settings);
    ~Renderer() override;

    /// While it is set, frames pass without a picture: for those who play faster than anybody could watch.
    bool SkipsFrames = false;

    void Resize(int width, int height);
    /// Refreshes of the screen that each picture waits for.
    void SetVSync(int interval);

    /// For a loop that has so many seconds to spare: a picture that is still being worked on is shown as soon as it is
    /// done, not in the course of the next frame, if that is likely to fit.
    void Present(double spareSeconds);

    /// Drawn last, over everything, each frame until replaced.
    void SetOverlay(OverlayFrame frame);
    /// In this frame only: a flat drawing that stands in the world. Its positions are local x and y (y up), hidden by
    /// what is in front.
    void DrawInWorld(const OverlayFrame& frame, const Matrix& at, int layer = 0);
    /// In this frame only: one mesh at many places, without shadows.
    void DrawCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                   std::span<const Matrix> places, int layer = 0);

    static const std::vector<QualityLevel>& QualityLevels();
    int Quality() const { return _quality; }
    void SetQuality(int level);

    /// The last frame as it was shown, or what a camera drew into a target.
    std::shared_ptr<Texture> ReadPixels();
    std::shared_ptr<Texture> ReadPixels(const Texture& target);

    /// Of the last frame.
    struct Figures
    {
        int DrawCalls = 0;
        int Triangles = 0;
        double Milliseconds = 0;
    };
    const Figures& LastFrame() const;

    void OnDraw() override;

private:
    class Drawing;
    std::unique_ptr<Drawing> _drawing;
    int _quality = 1;
    int _vsync = 0;
    int _lateFrames = 0, _framesWithoutWaiting = 0;
};

} // namespace tarnwick
