#pragma once
#include "engine/ui/Label.h"

namespace tarnwick
{

/// Keeps the label of its object in the player's language: the text, and the font, size, outline and breaking of lines
/// that this language wants.
///
/// The text is that of LocalizationID, or the label's own when that is an id. What has no translation stays as it
/// stands.
class LocalizedTextField : public Component
{
public:
    std::string LocalizationID;
    /// The text stays; its looks follow the language.
    bool DontTranslateText = false;
    /// Nothing happens at the start, but whenever it is switched on.
    bool DontTranslateOnStart = false;
    bool DisableWrappingForLogographicLanguages = false;
    /// -1 for none.
    int MaxCharactersPerJapaneseLineBreak = -1;

    static void Describe(TypeOf<LocalizedTextField>& type);

    void ChangeIDAndTryLocalize(const std::string& newLocalizationId);
    /// Shows this very text, until the language changes.
    void ChangeTextAndTryLocalize(const std::string& newText);

    void OnEnabled() override { localize(); }
    void OnStarted() override;
    void OnDestroyed() override;

private:
    /// The label as it was designed.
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
