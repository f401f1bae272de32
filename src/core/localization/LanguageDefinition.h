#pragma once
#include "engine/ui/Font.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// A font that replaces another one in this language.
struct LocalizedMeshTextFontMapping
{
    std::shared_ptr<Font> OriginalFont, Substitution;

    static void Describe(TypeOf<LocalizedMeshTextFontMapping>& type);
};

/// A language of the game, and how its texts look.
struct LanguageDefinition
{
    /// For example "en" or "zh-CN". Settings store it, and the names of the language's string tables end with it.
    std::string LanguageCode;
    std::string LanguageNameLocID;
    int SpreadsheetAudioColumn = 0;
    int SpreadsheetUIColumn = 0;
    /// The font for all texts. Null leaves each text its own font.
    std::shared_ptr<Font> UIFont;
    /// The font for texts whose own font has no substitution below.
    std::shared_ptr<Font> UIFontMeshText;
    /// Multiplies the maximum size of texts that scale to fit.
    float UIFontScale = 1;
    std::shared_ptr<Font> SubtitlesFont;
    /// Table of texts for the screen where players remap the controls. The keys are the English texts.
    std::string InputMapperLanguageFile;
    std::shared_ptr<Sprite> FlagImage;
    std::string SteamLanguageID;
    /// Multiplies the text outlines; 0 leaves them unchanged.
    float OutlineMultiplier = 0;
    /// True if the language is written without spaces between words.
    bool IsLogographic = false;
    int PS4LanguageID = 0;
    std::string PS4LanguageCode, PS4GamePresence;
    std::string XboxOneLanguageCode, SwitchLanguageCode;
    std::vector<LocalizedMeshTextFontMapping> MeshTextFontRemaps;

    static void Describe(TypeOf<LanguageDefinition>& type);

    /// Returns the replacement for a text's own font; null to keep it.
    std::shared_ptr<Font> GetMeshTextFontFor(const std::shared_ptr<Font>& originalFont) const;
};

} // namespace tarnwick
