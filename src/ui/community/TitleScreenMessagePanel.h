#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class CountdownPanel;
class Label;
class WebImageLoader;
class WebLinkButton;

/// A message from the backend for the title screen. Nothing is shown if there is none.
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
