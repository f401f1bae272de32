#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class Label;
class MultiplayerKillEvent;
class Rectangle;

/// A line about one kill. From the right: the victim, what it was done with, and who did it. It goes back to its pool
/// by itself.
class KillFeedItem : public Component
{
public:
    static constexpr float PlateMargin = 12;

    /// Weapon and killer; the killer alone.
    Ref<Rectangle> KillInfoContainer, KillerLabelContainer;
    /// Behind all of it.
    Ref<Rectangle> Plate;
    Ref<Label> KillerLabel, VictimLabel, WeaponLabel;
    /// State "KillSequence".
    Ref<tarnwick::Animator> Animator;
    /// Seconds.
    float TimeToStayOnScreen = 0, TimeToStayOnScreenInPlayerList = 0;
    float VictimPaddingLeft = 0, WeaponPaddingLeft = 0;

    static void Describe(TypeOf<KillFeedItem>& type);

    void PlayAnimationFor(const MultiplayerKillEvent& killEvent, Callback<> completeCallback, bool hideVictimLabel);
    /// Beside the victim's row, which names it already.
    void PlayPlayerInfoLabelAnimationFor(const MultiplayerKillEvent& killEvent)
    {
        PlayAnimationFor(killEvent, {}, true);
    }

private:
    /// Names may come later; those of an earlier kill are ignored.
    void write(Ref<Label> label, const std::string& name);
    void UpdateKillerInfoSize(bool hideVictimLabel);
    Routine waitThenReturnToPool();

    Callback<> _completeCallback;
    float _timeToStayOnScreen = 0;
    int _kill = 0;
};

} // namespace tarnwick
