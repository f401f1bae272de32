#pragma once
#include "engine/base/Bounds.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Texture.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// An eye on the world: it looks along its object's forward direction while it is active. All its questions are
/// answered without a window too.
///
/// Viewport points run from (0, 0) at the lower left of the camera's picture to (1, 1); pixels count from the upper
/// left of the screen, as the interface's and the pointer's do. The depth of both is the distance along the view
/// direction, below zero behind the camera.
class Camera : public Component
{
public:
    /// From the lower to the upper edge, in degrees.
    float FieldOfView = 60;
    bool Orthographic = false;
    /// Half the height that an orthographic camera sees.
    float HalfHeight = 5;
    float Near = 0.25f, Far = 1000;
    /// The part of the screen or target it fills, from (0, 0, 1, 1) the whole; y counts from below.
    Rect Viewport{0, 0, 1, 1};
    /// A bit for each layer it sees.
    uint32_t Layers = 0xFFFFFFFFu;
    /// Lower ones draw first.
    float Order = 0;
    enum class Backdrop
    {
        Sky,
        Colour,
        /// Draws over what cameras before it have drawn.
        None
    };
    Backdrop Behind = Backdrop::Sky;
    Colour Background{0.02f, 0.02f, 0.03f, 1};
    /// The texture it draws into; none for the screen.
    std::shared_ptr<Texture> Target;
    /// Into a target only: false draws nothing until Draw is called.
    bool DrawsEachFrame = true;

    static void Describe(TypeOf<Camera>& type);

    /// The first active one in the scene whose object is tagged "MainCamera"; often none, between two lives of a
    /// player.
    static Camera* Main();

    float Aspect() const;
    /// x and y in the viewport, z the depth.
    Vector3 ToViewport(const Vector3& world) const;
    Vector3 ToPixels(const Vector3& world) const;
    Vector3 ViewportToWorld(const Vector3& pointAndDepth) const;
    Vector3 PixelsToWorld(const Vector3& pointAndDepth) const;
    /// Begins at the near plane.
    Ray RayThroughViewport(Vector2 point) const;
    Ray RayThroughPixel(Vector2 pixel) const;
    bool Sees(const Bounds& box) const;

    /// Draws into its target once, in this frame.
    void Draw() { _isAsked = true; }
    bool TakeRequest() { return std::exchange(_isAsked, false); }

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vector2 viewportOfPixel(Vector2 pixel) const;
    bool _isAsked = false;
};

} // namespace tarnwick
