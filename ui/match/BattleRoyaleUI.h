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

/// The displays of last bot standing: when it begins, how many are left, and the level that is to come while the player
/// chooses upgrades.
class BattleRoyaleUI : public InteractableBehaviour
{
public:
    Ref<Label> WaitingRoomLabel, TimeToStartLabel, HumansLeftAliveLabel;
    Ref<Object> HumansLeftUIRoot;
    /// The number of those who are left grows and shrinks when it changes.
    Ref<TweenMover> HumansAliveMover;
    TweenHash HumansAliveUpHash, HumanAliveDownHash;
    Vector3 HumansAliveScaledUpScale{1, 1, 1};
    Ref<Object> LevelPreviewImageRoot;
    Ref<Label> LevelPreviewNameLabel, LevelPreviewAuthorLabel;
    Ref<Image> LevelPreviewImage;
    /// With the bool "IsCountingDown" and the states "CountDownTick" and "Outro". Its object holds the countdown.
    Ref<Animator> CountdownAnimator;
    Ref<BattleRoyaleResultScreen> ResultScreen;

    static void Describe(TypeOf<BattleRoyaleUI>& type);

    void Show();
    void Hide() override;
    bool ShouldEnableMouseCursor() const { return IsResultScreenVisible(); }
    bool NeedsPointer() const override { return ShouldEnableMouseCursor(); }
    /// A spectator gets the result screen back.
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
