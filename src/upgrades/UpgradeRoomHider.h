#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Hides objects of the upgrade room while the player is in the arena, and shows them again whenever the player may
/// come down.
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
