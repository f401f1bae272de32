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

/// A line about one kill. From right to left: the victim, the weapon, and the killer. It returns to its pool on its
/// own.
class KillFeedItem : public Component
{
public:
    static constexpr float PlateMargin = 12;

    /// The first holds weapon and killer, the second only the killer.
    Ref<Rectangle> KillInfoContainer, KillerLabelContainer;
    /// The background of the whole line.
    Ref<Rectangle> Plate;
    Ref<Label> KillerLabel, VictimLabel, WeaponLabel;
    /// Needs the state "KillSequence".
    Ref<tarnwick::Animator> Animator;
    /// Seconds.
    float TimeToStayOnScreen = 0, TimeToStayOnScreenInPlayerList = 0;
    float VictimPaddingLeft = 0, WeaponPaddingLeft = 0;

    static void Describe(TypeOf<KillFeedItem>& type);

    void PlayAnimationFor(const MultiplayerKillEvent& killEvent, Callback<> completeCallback, bool hideVictimLabel);
    /// For a line beside the victim's row in the player list, which already names the victim.
    void PlayPlayerInfoLabelAnimationFor(const MultiplayerKillEvent& killEvent)
    {
        PlayAnimationFor(killEvent, {}, true);
    }

private:
    /// Names are sent without non-ASCII characters, so the name in the player's record is preferred. It may arrive
    /// later, and is ignored if the line shows another kill by then.
    void write(Ref<Label> label, const std::string& playFabID, const std::string& sentName);
    void UpdateKillerInfoSize(bool hideVictimLabel);
    Routine waitThenReturnToPool();

    Callback<> _completeCallback;
    float _timeToStayOnScreen = 0;
    int _kill = 0;
};

} // namespace tarnwick
