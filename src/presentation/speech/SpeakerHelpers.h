#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "presentation/speech/SpeakerNames.h"

namespace tarnwick
{

class Animator;
class CommentatorAnimator;
class Material;

/// The material of an object while a certain speaker talks.
struct SpeakerMaterialSet
{
    SpeakerNames Speaker = SpeakerNames::None;
    std::shared_ptr<tarnwick::Material> Material;

    static void Describe(TypeOf<SpeakerMaterialSet>& type);
};

/// Changes the material of its MeshRenderer depending on who is speaking.
class SpeakerMaterialSwapper : public Component
{
public:
    std::shared_ptr<Material> NobodySpeakingMaterial;
    std::vector<SpeakerMaterialSet> SpeakerMaterialSets;

    static void Describe(TypeOf<SpeakerMaterialSwapper>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Shows its object only while a certain speaker talks. The object can be a portrait, a screen or a light.
class ShowWhenSpeakerActive : public Component
{
public:
    SpeakerNames ShowForSpeaker = SpeakerNames::Zerozevidizo;
    /// In seconds of game time.
    float DelayBeforeHiding = 0;

    static void Describe(TypeOf<ShowWhenSpeakerActive>& type);
    void OnStarted() override;

private:
    void onSequenceStarted(Component*) { refresh(); }
    void refresh();
    bool isTalking() const;
};

/// Lets a level set whether its commentators watch the player.
class CommentatorsLookAtPlayerSetter : public Component
{
public:
    bool DontLookAtPlayer = false;
    std::vector<Ref<CommentatorAnimator>> CommentatorAnimators;

    static void Describe(TypeOf<CommentatorsLookAtPlayerSetter>& type);
    void OnStarted() override;
};

/// Lets a level set whether Zerozevidizo sits at a desk.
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
