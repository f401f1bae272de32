#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Callback.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Glides between the place where its object stood at first and a second one, on each peer by itself: hatches, pillars.
/// Needs a TweenMover on its object.
class TwoPositionMover : public Component
{
public:
    /// Where this stands at the start is the end.
    Ref<Object> EndPosIndicator;
    TweenHash MoveToStartHash, MoveToEndHash;

    static void Describe(TypeOf<TwoPositionMover>& type);
    // A glide that is under way ends, and calls nobody.
    void SetToStartPosition() { setTo(_startPosition); }
    void SetToEndPosition() { setTo(_endPosition); }
    void MoveToStartPosition(Callback<> completeCallback = {});
    void MoveToEndPosition(Callback<> completeCallback = {}, const TweenHash* overrideHash = nullptr);

    void OnCreated() override { measure(); }
    /// What a level places gets its place after its creation.
    void OnStarted() override;

private:
    void measure();
    void setTo(const Vector3& position);

    Vector3 _startPosition, _endPosition;
    bool _hasMoved = false;
};

/// Shows its object when the level is won, and sends it to the end of its TwoPositionMover, which stands before it.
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
