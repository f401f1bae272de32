#pragma once
#include "core/util/MinMaxRange.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/RefValue.h"
#include "net/schema/GlobalEventListener.h"

namespace tarnwick
{

class Character;

/// Drops a series of bombs around its robot. The bombs are the server's; clients are told that a series begins, and
/// hear it.
class BombDropper : public GlobalEventListener
{
public:
    /// In a series.
    int BombsToDrop = 0;
    MinMaxRange TimeBetweenBombDrops;
    /// How fast they go: down, to the robot's right, and forward.
    float DropForce = 0;
    MinMaxRange BombRangeWidth, BombRangeHeight;
    int SoundEveryNDrops = 0;

    static void Describe(TypeOf<BombDropper>& type);

    /// Out of that place. It takes the place of a series that is under way.
    void DropBombsThen(Object* originTransform, Callback<> afterBombDropAction);

    void OnCreated() override;
    void OnFrame() override;
    using GlobalEventListener::OnEvent;
    void OnEvent(BombDropperStartEvent& event) override;

private:
    void dropBomb();
    void playDropSound();
    void createBomb() const;

    /// -1 once the caller has been told.
    int _bombsLeftToDrop = 0;
    double _timeToNextBombDrop = 0;
    Ref<Object> _originTransform;
    Callback<> _afterBombsAllDroppedAction;
    int _soundInNDrops = 0;
    Ref<Character> _ownerCharacter;
};

} // namespace tarnwick
