#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/RefValue.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class Character;

/// Drops a series of bombs around its robot. Bombs exist only on the server. Clients are told when a series begins, and
/// play its sounds.
class BombDropper : public GlobalEventListener
{
public:
    /// Bombs per series.
    int BombsToDrop = 0;
    MinMaxRange TimeBetweenBombDrops;
    /// The speed of the bombs: downwards, to the robot's right, and forwards.
    float DropForce = 0;
    MinMaxRange BombRangeWidth, BombRangeHeight;
    int SoundEveryNDrops = 0;

    static void Describe(TypeOf<BombDropper>& type);

    /// Drops the bombs from that object. Replaces a series that is still in progress.
    void DropBombsThen(Object* originTransform, Callback<> afterBombDropAction);

    void OnCreated() override;
    void OnFrame() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(BombDropperStartEvent& event) override;

private:
    void dropBomb();
    void playDropSound();
    void createBomb() const;

    /// -1 once the callback has been called.
    int _bombsLeftToDrop = 0;
    double _timeToNextBombDrop = 0;
    Ref<Object> _originTransform;
    Callback<> _afterBombsAllDroppedAction;
    int _soundInNDrops = 0;
    Ref<Character> _ownerCharacter;
};

} // namespace tarnwick
