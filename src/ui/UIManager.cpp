#include "ui/UIManager.h"

#include "core/foundation/GlobalEventManager.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/TextInput.h"
#include "engine/world/App.h"
#include "robot/character/PlayerCameraManager.h"

namespace tarnwick
{

namespace
{
std::vector<Interface::Hit> belowTheMouse()
{
    return App::Current().Get<Interface>().At(App::Current().Get<Input>().MousePosition());
}
} // namespace

void UIManager::Describe(TypeOf<UIManager>& type) { type.Field("UIRoot", &UIManager::UIRoot); }

void UIManager::OnStarted()
{
    App::Current().Get<Interface>().ScreenSizeChanged.Add(
        {*this, [] { DispatchEvent(GlobalEvents::ScreenDimensionsChanged); }});
}

Vector2 UIManager::GetUIRootAnchoredPosition(const Vector3& worldPosition) const
{
    const Camera* camera = Camera::Main();
    return camera ? GetUIRootAnchoredPositionFromViewportPosition(camera->ToViewport(worldPosition), false) : Vector2();
}

Vector2 UIManager::GetUIRootAnchoredPositionFromViewportPosition(const Vector3& viewportPosition,
                                                                 bool respectCameraRect) const
{
    const Camera* camera = respectCameraRect ? PlayerCameraManager::Instance()->GetMainCamera() : nullptr;
    const Rect part = camera ? camera->Viewport : Rect{0, 0, 1, 1};
    return {UIRoot->Width() * (part.X + part.Width * viewportPosition.X),
            UIRoot->Height() * (part.Y + part.Height * viewportPosition.Y)};
}

Vector2 UIManager::GetUIRootAnchoredPositionFromMousePosition() const
{
    return UIRoot->OnCanvas()->FromScreen(App::Current().Get<Input>().MousePosition());
}

Vector2 UIManager::GetViewportPositionFromAnchoredPosition(Vector2 anchoredPosition) const
{
    return {anchoredPosition.X / UIRoot->Width(), anchoredPosition.Y / UIRoot->Height()};
}

float UIManager::GetScreenHeight() const { return UIRoot->Height(); }

bool UIManager::IsMouseOverUIElement() const
{
    for (const Interface::Hit& hit : belowTheMouse())
        if (hit.Element->Find<Image>() || hit.Element->Find<Label>() || hit.Element->Find<TextInput>())
            return hit.Element->IsBelow(Self());
    return false;
}

bool UIManager::IsMouseOverUIElement(const Object& uiElement) const
{
    return std::ranges::any_of(belowTheMouse(), [&](const Interface::Hit& hit) { return hit.Element == &uiElement; });
}

} // namespace tarnwick
