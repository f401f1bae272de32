#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Switches things of the upgrade room off while the player is up in the arena, and on whenever he may come down.
class UpgradeRoomHider : public Component
{
public:
    std::vector<Ref<Object>> ObjectsToHide;

    static void Describe(TypeOf<UpgradeRoomHider>& type);
    void OnCreated() override;

private:
    void show() { setShown(true); }
    void hide() { setShown(false); }
    void setShown(bool isShown);
};

} // namespace tarnwick
