#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;
class LocalizedTextField;
class Sprite;

/// A button with access to its background and its text.
class SimpleButton : public Component
{
public:
    static void Describe(TypeOf<SimpleButton>& type);

    tarnwick::Button* Button() const;
    void SetBackgroundColor(const Colour& color);
    void SetText(const std::string& text);
    /// Does nothing if the text is not a localized one.
    void SetLocalizationId(const std::string& id);

private:
    Ref<tarnwick::Button> _button;
    Ref<Image> _background;
    Ref<Label> _text;
    Ref<LocalizedTextField> _localizedText;
};

/// A picture in the world that is clicked through its collider.
class SimpleSpriteButton : public Component, public WorldPointerReceiver
{
public:
    /// Shown by the Image on its object or below it.
    std::shared_ptr<Sprite> UpSprite, DownSprite, DisabledSprite;

    static void Describe(TypeOf<SimpleSpriteButton>& type);

    void SetListener(Callback<> listener) { _buttonPressedListener = std::move(listener); }
    void Enable();
    void Disable(bool changeLabel);

    void OnPointerDown() override;
    /// Called wherever the pointer is at that time.
    void OnPointerUp() override;

private:
    void show(const std::shared_ptr<Sprite>& sprite);

    bool _isOn = true;
    Callback<> _buttonPressedListener;
};

} // namespace tarnwick
