#pragma once

#include "core/input/TweenHash.h"
#include "engine/describe/TypeOf.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

class Animator;
class BattleRoyaleResultScreen;
class Character;
class Image;
class Label;
class TweenMover;

/// The displays of last bot standing: the countdown to the start, how many players are left, and the next level while
/// the player chooses upgrades.
class BattleRoyaleUI : public InteractableBehaviour
{
public:
    Ref<Label> WaitingRoomLabel, TimeToStartLabel, HumansLeftAliveLabel;
    Ref<Object> HumansLeftUIRoot;
    /// Makes the number of remaining players grow and shrink back when it changes.
    Ref<TweenMover> HumansAliveMover;
    TweenHash HumansAliveUpHash, HumanAliveDownHash;
    Vector3 HumansAliveScaledUpScale{1, 1, 1};
    Ref<Object> LevelPreviewImageRoot;
    Ref<Label> LevelPreviewNameLabel, LevelPreviewAuthorLabel;
    Ref<Image> LevelPreviewImage;
    /// Sits on the object that holds the countdown. It needs the bool "IsCountingDown" and the states "CountDownTick"
    /// and "Outro".
    Ref<Animator> CountdownAnimator;
    Ref<BattleRoyaleResultScreen> ResultScreen;

    static void Describe(TypeOf<BattleRoyaleUI>& type);

    void Show();
    void Hide() override;
    bool ShouldEnableMouseCursor() const { return IsResultScreenVisible(); }
    bool NeedsPointer() const override { return ShouldEnableMouseCursor(); }
    /// Takes a spectator back to the result screen.
    bool StepBack(const BackPress&) override;
    bool IsResultScreenVisible() const;
    void ShowResultScreen();

    void OnFrame() override;

private:
    template <class Change>
    void eachListener(Change&& change);
    void refreshVisibility();
    void refreshGameStartCountdownTimer();
    void refreshHumansLeftCount();
    void onCharacterCameOrWent(Character*) { refreshHumansLeftCount(); }
    void onLocalPlayerEliminated();
    void onUpgradeUIOpened();
    void onUpgradeUIClosed();

    bool _hasAddedEventListeners = false;
    int _lastHumansAliveCount = 0, _lastCountdownNumberDisplayed = 0;
};

} // namespace tarnwick
