#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Moves its object smoothly between its initial position and a second one, on each peer separately. Used for hatches
/// and pillars. Needs a TweenMover on the same object.
class TwoPositionMover : public Component
{
public:
    /// Its position at the start defines the end position.
    Ref<Object> EndPosIndicator;
    TweenHash MoveToStartHash, MoveToEndHash;

    static void Describe(TypeOf<TwoPositionMover>& type);
    // These cancel a move in progress, whose callback is then not called.
    void SetToStartPosition() { setTo(_startPosition); }
    void SetToEndPosition() { setTo(_endPosition); }
    void MoveToStartPosition(Callback<> completeCallback = {});
    void MoveToEndPosition(Callback<> completeCallback = {}, const TweenHash* overrideHash = nullptr);

    void OnCreated() override { measure(); }
    /// Measures again, because objects of a level are positioned after their creation.
    void OnStarted() override;

private:
    void measure();
    void setTo(const Vector3& position);

    Vector3 _startPosition, _endPosition;
    bool _hasMoved = false;
};

/// Shows its object when the level is won, and moves it to the end position of its TwoPositionMover. That component
/// must come before this one.
class WinLevelMoveTrigger : public Component
{
public:
    bool HideInitially = true;

    static void Describe(TypeOf<WinLevelMoveTrigger>& type);
    void OnStarted() override;

private:
    void onLevelDefeated();
};

} // namespace tarnwick
