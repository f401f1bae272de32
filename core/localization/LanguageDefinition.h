#pragma once
#include "engine/ui/Font.h"
#include "engine/ui/Sprite.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// A font that takes the place of another in one language.
struct LocalizedMeshTextFontMapping
{
    std::shared_ptr<Font> OriginalFont, Substitution;

    static void Describe(TypeOf<LocalizedMeshTextFontMapping>& type);
};

/// A language of the game, and how its texts look.
struct LanguageDefinition
{
    /// "en", "zh-CN": stored in the settings, and the end of the name of its string table.
    std::string LanguageCode;
    std::string LanguageNameLocID;
    int SpreadsheetAudioColumn = 0;
    int SpreadsheetUIColumn = 0;
    /// Of all texts; none leaves each its own.
    std::shared_ptr<Font> UIFont;
    /// Of texts whose own font has no substitution below.
    std::shared_ptr<Font> UIFontMeshText;
    /// On the largest size of texts that fit themselves into their place.
    float UIFontScale = 1;
    std::shared_ptr<Font> SubtitlesFont;
    /// Table of the texts of the screen that maps controls anew, by English text.
    std::string InputMapperLanguageFile;
    std::shared_ptr<Sprite> FlagImage;
    std::string SteamLanguageID;
    /// On the outlines of texts; 0 leaves them.
    float OutlineMultiplier = 0;
    /// Written without spaces between words.
    bool IsLogographic = false;
    int PS4LanguageID = 0;
    std::string PS4LanguageCode, PS4GamePresence;
    std::string XboxOneLanguageCode, SwitchLanguageCode;
    std::vector<LocalizedMeshTextFontMapping> MeshTextFontRemaps;

    static void Describe(TypeOf<LanguageDefinition>& type);

    /// What stands for a text's own font; none leaves it.
    std::shared_ptr<Font> GetMeshTextFontFor(const std::shared_ptr<Font>& originalFont) const;
};

} // namespace tarnwick
