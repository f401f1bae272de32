#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class BattleCruiserController;

/// On the hull of a ship. Plays a sound when something bumps into it, and makes the shields spark there.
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
