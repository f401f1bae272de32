#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

enum class SimpleAchievementEvent;

/// Makes the Button on its object open a web address.
class WebLinkButton : public Component
{
public:
    std::string URL;

    static void Describe(TypeOf<WebLinkButton>& type);
    virtual void OnButtonClicked();
};

/// A link that also counts towards an achievement.
class WebLinkButtonWithSimpleAchievement : public WebLinkButton
{
public:
    tarnwick::SimpleAchievementEvent SimpleAchievementEvent{};

    static void Describe(TypeOf<WebLinkButtonWithSimpleAchievement>& type);
    void OnButtonClicked() override;
};

} // namespace tarnwick
