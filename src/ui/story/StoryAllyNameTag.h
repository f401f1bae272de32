#pragma once

#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class FollowWorldTransform;
class Label;

/// The name above an ally of the player. It returns to its pool when the ally goes or a cutscene begins.
class StoryAllyNameTag : public Component
{
public:
    Ref<Label> NameText;

    static void Describe(TypeOf<StoryAllyNameTag>& type);

    void Initialize(Character& character, const std::string& name, const Colour& nameColor);
    void OnFrame() override;

private:
    Ref<Character> _character;
    Ref<FollowWorldTransform> _followWorldTransform;
};

} // namespace tarnwick
