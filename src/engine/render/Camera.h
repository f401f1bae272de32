#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Texture.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// A view of the world. While it is active, it looks along its object's forward direction. All of its queries also work
/// without a window.
///
/// Viewport points run from (0, 0) at the lower left of the camera's picture to (1, 1). Pixels count from the upper
/// left of the screen, as for the interface and the pointer. The depth of both is the distance along the viewing
/// direction; it is negative behind the camera.
class Camera : public Component
{
public:
    /// The vertical field of view, in degrees.
    float FieldOfView = 60;
    bool Orthographic = false;
    /// For an orthographic camera: half the height of the visible area.
    float HalfHeight = 5;
    float Near = 0.25f, Far = 1000;
    /// The part of the screen or target that it fills. (0, 0, 1, 1) is all of it; y counts from the bottom.
    Rect Viewport{0, 0, 1, 1};
    /// One bit for each visible layer.
    uint32_t Layers = 0xFFFFFFFFu;
    /// Cameras with a lower order draw first.
    float Order = 0;
    enum class Backdrop
    {
        Sky,
        Colour,
        /// Draws over the picture of the previous cameras.
        None
    };
    Backdrop Behind = Backdrop::Sky;
    Colour Background{0.02f, 0.02f, 0.03f, 1};
    /// The texture that it draws into, or null for the screen.
    std::shared_ptr<Texture> Target;
    /// Only for cameras with a target: if false, nothing is drawn until Draw is called.
    bool DrawsEachFrame = true;

    static void Describe(TypeOf<Camera>& type);

    /// Returns the first active camera whose object is tagged "MainCamera". It is often null, for example between two
    /// lives of a player.
    static Camera* Main();

    float Aspect() const;
    /// Returns x and y in the viewport; z is the depth.
    Vector3 ToViewport(const Vector3& world) const;
    Vector3 ToPixels(const Vector3& world) const;
    Vector3 ViewportToWorld(const Vector3& pointAndDepth) const;
    Vector2 PixelToViewport(Vector2 pixel) const;
    /// The ray begins at the near plane.
    Ray RayThroughViewport(Vector2 point) const;
    Ray RayThroughPixel(Vector2 pixel) const;
    bool Sees(const Bounds& box) const;

    /// Requests one picture into its target, for this frame.
    void Draw() { _isAsked = true; }
    bool TakeRequest() { return std::exchange(_isAsked, false); }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool _isAsked = false;
};

} // namespace tarnwick
