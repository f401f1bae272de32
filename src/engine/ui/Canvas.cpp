#include "engine/ui/Canvas.h"
#include "engine/render/Screen.h"
#include "engine/ui/Interface.h"
#include "engine/world/App.h"

namespace tarnwick
{

void Canvas::Describe(TypeOf<Canvas>& type)
{
    type.Field("LeastSize", &Canvas::LeastSize);
    type.Field("Order", &Canvas::Order);
    type.Field("StandsInWorld", &Canvas::StandsInWorld);
    type.Field("PixelsPerUnitInWorld", &Canvas::PixelsPerUnitInWorld).AtLeast(0.01);
}

float Canvas::PixelsPerUnit() const
{
    if (StandsInWorld)
        return PixelsPerUnitInWorld;
    const Screen& screen = App::Current().Kept<Screen>();
    float pixels =
        std::min(static_cast<float>(screen.Width) / LeastSize.X, static_cast<float>(screen.Height) / LeastSize.Y);
    return std::max(pixels, 0.01f);
}

Vector2 Canvas::Size() const
{
    if (StandsInWorld)
        return Find<Rectangle>()->SizeBeyondAnchors();
    const Screen& screen = App::Current().Kept<Screen>();
    return Vector2(static_cast<float>(screen.Width), static_cast<float>(screen.Height)) / PixelsPerUnit();
}

Vector2 Canvas::FromScreen(Vector2 screenPoint) const
{
    Vector2 place = screenPoint / PixelsPerUnit();
    return {place.X, Height() - place.Y};
}

Vector2 Canvas::ToScreen(Vector2 position) const
{
    return Vector2(position.X, Height() - position.Y) * PixelsPerUnit();
}

void Canvas::OnEnabled()
{
    if (!StandsInWorld)
    {
        // Positions of all elements count from the lower left corner of the screen.
        if (Rectangle* frame = Find<Rectangle>())
            frame->SetPivot({0, 0});
        Self().SetPose({}, {});
    }
    if (auto* interface = App::Current().Find<Interface>())
        interface->_canvases.emplace_back(this);
}

void Canvas::OnDisabled()
{
    if (auto* interface = App::Current().Find<Interface>())
        std::erase(interface->_canvases, Ref<Canvas>(this));
}

} // namespace tarnwick
