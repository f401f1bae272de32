#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

// Methods that animations of story levels call. Each component is on an object of the level. They advance the story
// only when the story itself is played, and not if somebody plays the same level as their own.
namespace tarnwick
{

class AnimatedMetagameSetter : public Component
{
public:
    static void Describe(TypeOf<AnimatedMetagameSetter>& type);

    /// The player wakes up in the ship, which has not arrived anywhere yet.
    void Set9_ArrivedInBattlecruiser();
    void Set11_StartedSpaceCombat();
    void Set12_DefeatedStoryMode();
};

class SetChapter4Completed : public Component
{
public:
    static void Describe(TypeOf<SetChapter4Completed>& type);

    void SetChapterCompleted();
    void ShowUIMenu();
};

/// Sets how many mind transfers are left.
class SetConsciousnessTransferCountFromAnimation : public Component
{
public:
    int ValueToSet = 0;

    static void Describe(TypeOf<SetConsciousnessTransferCountFromAnimation>& type);
    void SetTheValue();
};

class LevelEditorShowCredits : public Component
{
public:
    static void Describe(TypeOf<LevelEditorShowCredits>& type);
    /// Works only at the end of the story.
    void ShowCredits();
};

} // namespace tarnwick
