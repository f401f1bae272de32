#include "engine/render/Camera.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Screen.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

template <>
struct ValueOps<Rect>
{
    static constexpr ValueKind Kind = ValueKind::Vector;
    static void Read(Reader& reader, const Node& node, Rect& into)
    {
        const std::vector<Node>& items = reader.Expect(node, Node::Kind::List).Items();
        if (items.size() != 4)
            reader.Fail(node, "a rectangle is [x, y, width, height]");
        into = {static_cast<float>(reader.Real(items[0])), static_cast<float>(reader.Real(items[1])),
                static_cast<float>(reader.Real(items[2])), static_cast<float>(reader.Real(items[3]))};
    }
    static Node Write(Writer&, const Rect& value)
    {
        Node list = Node::MakeList();
        for (float number : {value.X, value.Y, value.Width, value.Height})
            list.Add(Node::OfFloat(number));
        return list;
    }
    static std::string Tag(Types&) { return "Rect, Tarnwick"; }
};

void Camera::Describe(TypeOf<Camera>& type)
{
    type.Field("FieldOfView", &Camera::FieldOfView).Range(1, 179).Animatable();
    type.Field("Orthographic", &Camera::Orthographic);
    type.Field("HalfHeight", &Camera::HalfHeight).Animatable();
    type.Field("Near", &Camera::Near);
    type.Field("Far", &Camera::Far);
    type.Field("Viewport", &Camera::Viewport);
    type.Field("Layers", &Camera::Layers);
    type.Field("Order", &Camera::Order);
    type.Field("Behind", &Camera::Behind);
    type.Field("Background", &Camera::Background);
    type.Field("Target", &Camera::Target);
    type.Field("DrawsEachFrame", &Camera::DrawsEachFrame);
}

Camera* Camera::Main()
{
    for (Camera* camera : Shown::Here().Cameras)
        if (camera->Self().Tag == "MainCamera")
            return camera;
    return nullptr;
}

float Camera::Aspect() const
{
    float whole = Target ? static_cast<float>(Target->Width()) / static_cast<float>(Target->Height())
                         : App::Current().Kept<Screen>().Aspect();
    return Viewport.Height > 0 && Viewport.Width > 0 ? whole * Viewport.Width / Viewport.Height : whole;
}

Vector3 Camera::ToViewport(const Vector3& world) const
{
    Vector3 seen = Rotation().Inverse() * (world - Position());
    float half =
        Orthographic ? HalfHeight : std::tan(FieldOfView * 0.5f * DegreesToRadians) * (seen.Z == 0 ? 1e-6f : seen.Z);
    return {seen.X / (half * Aspect()) * 0.5f + 0.5f, seen.Y / half * 0.5f + 0.5f, seen.Z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const
{
    float half = Orthographic ? HalfHeight : std::tan(FieldOfView * 0.5f * DegreesToRadians) * point.Z;
    return Position() + Rotation() * Vector3((point.X * 2 - 1) * half * Aspect(), (point.Y * 2 - 1) * half, point.Z);
}

namespace
{
/// Returns the size of the screen or target in pixels.
Vector2 pixels(const Camera& camera)
{
    if (camera.Target)
        return {static_cast<float>(camera.Target->Width()), static_cast<float>(camera.Target->Height())};
    const Screen& screen = App::Current().Kept<Screen>();
    return {static_cast<float>(screen.Width), static_cast<float>(screen.Height)};
}
} // namespace

Vector3 Camera::ToPixels(const Vector3& world) const
{
    Vector3 point = ToViewport(world);
    Vector2 size = pixels(*this);
    return {(Viewport.X + point.X * Viewport.Width) * size.X, (1 - Viewport.Y - point.Y * Viewport.Height) * size.Y,
            point.Z};
}

Vector2 Camera::PixelToViewport(Vector2 pixel) const
{
    Vector2 size = pixels(*this);
    return {(pixel.X / size.X - Viewport.X) / Viewport.Width, (1 - pixel.Y / size.Y - Viewport.Y) / Viewport.Height};
}

Ray Camera::RayThroughViewport(Vector2 point) const
{
    Vector3 start = ViewportToWorld({point.X, point.Y, Near});
    return {start, Orthographic ? Forward() : (ViewportToWorld({point.X, point.Y, 1}) - Position()).Unit()};
}

Ray Camera::RayThroughPixel(Vector2 pixel) const { return RayThroughViewport(PixelToViewport(pixel)); }

bool Camera::Sees(const Bounds& box) const
{
    if (box.IsEmpty())
        return false;
    float slope = std::tan(FieldOfView * 0.5f * DegreesToRadians), aspect = Aspect();
    int outside = 0x3F; // one bit for each plane that all corners are outside of
    for (int corner = 0; corner < 8; ++corner)
    {
        Vector3 at(corner & 1 ? box.Max.X : box.Min.X, corner & 2 ? box.Max.Y : box.Min.Y,
                   corner & 4 ? box.Max.Z : box.Min.Z);
        Vector3 seen = Rotation().Inverse() * (at - Position());
        float y = Orthographic ? HalfHeight : slope * seen.Z, x = y * aspect;
        outside &= (seen.X < -x) | (seen.X > x) << 1 | (seen.Y < -y) << 2 | (seen.Y > y) << 3 | (seen.Z < Near) << 4 |
                   (seen.Z > Far) << 5;
    }
    return outside == 0;
}

void Camera::OnEnabled() { Enlist(Shown::Here().Cameras, *this); }

void Camera::OnDisabled() { Strike(Shown::Here().Cameras, *this); }

} // namespace tarnwick
