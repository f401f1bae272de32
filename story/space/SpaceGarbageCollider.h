#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserController;

/// On a ship's hull: what bumps into it is heard, and shields spark there.
class SpaceGarbageCollider : public Component
{
public:
    static void Describe(TypeOf<SpaceGarbageCollider>&) {}
    void OnStarted() override;
    void OnContactBegin(const Contact& contact) override { touch(contact); }
    void OnContactStay(const Contact& contact) override { touch(contact); }

private:
    void touch(const Contact& contact);

    double _lastSoundTime = 0;
    Ref<BattleCruiserController> _owner;
};

} // namespace tarnwick
