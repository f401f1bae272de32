#pragma once

#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class FollowWorldTransform;
class Label;

/// The name over somebody who fights on the player's side. It goes back to its pool with him, and when a cutscene
/// begins.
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
