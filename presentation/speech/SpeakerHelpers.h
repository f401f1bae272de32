#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

class Animator;
class CommentatorAnimator;
class Material;

/// What an object wears while one speaker talks.
struct SpeakerMaterialSet
{
    SpeakerNames Speaker = SpeakerNames::None;
    std::shared_ptr<tarnwick::Material> Material;

    static void Describe(TypeOf<SpeakerMaterialSet>& type);
};

/// Shows by the material of its MeshRenderer who is talking.
class SpeakerMaterialSwapper : public Component
{
public:
    std::shared_ptr<Material> NobodySpeakingMaterial;
    std::vector<SpeakerMaterialSet> SpeakerMaterialSets;

    static void Describe(TypeOf<SpeakerMaterialSwapper>& type);
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void refresh();
};

/// Shows its object only while one speaker talks: a portrait, a screen, a light.
class ShowWhenSpeakerActive : public Component
{
public:
    SpeakerNames ShowForSpeaker = SpeakerNames::Zerozevidizo;
    /// Seconds of game time.
    float DelayBeforeHiding = 0;

    static void Describe(TypeOf<ShowWhenSpeakerActive>& type);
    void OnStarted() override;
    void OnDestroyed() override;

private:
    void onSequenceStarted(Component*) { refresh(); }
    void refresh();
    bool isTalking() const;
};

/// A level's word on whether its commentators follow the player with their eyes.
class CommentatorsLookAtPlayerSetter : public Component
{
public:
    bool DontLookAtPlayer = false;
    std::vector<Ref<CommentatorAnimator>> CommentatorAnimators;

    static void Describe(TypeOf<CommentatorsLookAtPlayerSetter>& type);
    void OnStarted() override;
};

/// A level's word on whether Zerozevidizo sits at a desk.
class ZerozevidizoDeskSetter : public Component
{
public:
    bool ZerozevidizoHasDesk = false;
    Ref<Animator> ZerozevidizoAnimator;

    static void Describe(TypeOf<ZerozevidizoDeskSetter>& type);
    void OnStarted() override;

private:
    void onValueChanged(const std::string&) { refresh(); }
    void refresh();
};

} // namespace tarnwick
