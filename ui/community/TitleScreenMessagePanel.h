#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class CountdownPanel;
class Label;
class WebImageLoader;
class WebLinkButton;

/// What the backend wants the title screen to say; nothing is seen of it without.
class TitleScreenMessagePanel : public Component
{
public:
    Ref<Object> Content;
    Ref<Label> TitleLabel, BodyLabel, ButtonLabel;
    Ref<WebLinkButton> LinkButton;
    Ref<WebImageLoader> Image;
    Ref<CountdownPanel> Countdown;

    static void Describe(TypeOf<TitleScreenMessagePanel>& type);

    void OnCreated() override;
    void OnEnabled() override { refresh(); }

private:
    void refresh();
};

} // namespace tarnwick
