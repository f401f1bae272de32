/*
 * Tells whether a touch or the mouse is over the interface, judging by the front element at that
 * point alone.
 */
#include "core/input/InputExtension.h"

#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
bool raycastInterface(Vector2 position, const std::string& filterPrefix)
{
    const Interface* toolkit = App::Current().Find<Interface>();
    if (!toolkit)
        return false;
    const auto hits = toolkit->At(position);
    // With the filter "Hud", a front element "HudBar" gives false and "Menu" gives true, whatever
    // lies behind it.
    return !hits.empty() && !hits.front().IsInWorld && !hits.front().Element->Name.starts_with(filterPrefix);
}
} // namespace

bool InputExtension::IsRaycastUI(const Touch& touch, const std::string& filter)
{
    return raycastInterface(touch.Position, filter);
}

bool InputExtension::IsMouseRaycastUI(const std::string& filter)
{
    return raycastInterface(App::Current().Get<Input>().MousePosition(), filter);
}

} // namespace tarnwick
