#pragma once
#include "engine/ui/Label.h"

namespace tarnwick
{

/// Keeps the label on its object in the player's language: the text, and the font, size, outline and line breaks that
/// the language needs. The text id is LocalizationID or, if that is empty, the label's own text. Text without a
/// translation stays unchanged.
class LocalizedTextField : public Component
{
public:
    std::string LocalizationID;
    /// Keeps the text and only adapts its looks to the language.
    bool DontTranslateText = false;
    /// Translates whenever the component is enabled, but not on start.
    bool DontTranslateOnStart = false;
    bool DisableWrappingForLogographicLanguages = false;
    /// -1 for no breaks.
    int MaxCharactersPerJapaneseLineBreak = -1;

    static void Describe(TypeOf<LocalizedTextField>& type);

    void ChangeIDAndTryLocalize(const std::string& newLocalizationId);
    /// Shows exactly this text until the language changes.
    void ChangeTextAndTryLocalize(const std::string& newText);

    void OnEnabled() override { localize(); }
    void OnStarted() override;

private:
    /// The label's original look.
    struct Design
    {
        std::shared_ptr<Font> LabelFont;
        float LargestSize, Outline;
        bool Wraps;
    };
    void localize();

    Ref<Label> _textLabel;
    std::optional<Design> _original;
    bool _hasEverTranslatedText = false;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
