#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

// What the animations of story levels call. Each stands on an object of the level. Only in the story do they move it
// on: the same level played as somebody's own leaves the campaign alone.
namespace tarnwick
{

class AnimatedMetagameSetter : public Component
{
public:
    static void Describe(TypeOf<AnimatedMetagameSetter>& type);

    /// The player wakes up in the ship; it has not arrived anywhere yet.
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

/// How often minds can still change bodies.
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
    /// At the end of the story alone.
    void ShowCredits();
};

} // namespace tarnwick
