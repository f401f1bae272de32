#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/world/App.h"

namespace tarnwick
{

enum class SimpleAchievementEvent;

/// Beside a Button: opens an address of the web.
class WebLinkButton : public Component
{
public:
    std::string URL;

    static void Describe(TypeOf<WebLinkButton>& type);
    virtual void OnButtonClicked();
};

/// One that counts for an achievement, too.
class WebLinkButtonWithSimpleAchievement : public WebLinkButton
{
public:
    tarnwick::SimpleAchievementEvent SimpleAchievementEvent{};

    static void Describe(TypeOf<WebLinkButtonWithSimpleAchievement>& type);
    void OnButtonClicked() override;
};

} // namespace tarnwick
