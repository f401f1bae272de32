/*
 * Registers the fields of the language types with the engine's type descriptions and picks the
 * font for a text in a given language. Each Describe pairs a name with a member pointer, so a new
 * field needs a line here too if the description is to include it. The font lookup then reads two
 * of these fields, MeshTextFontRemaps and UIFontMeshText.
 */
#include "core/localization/LanguageDefinition.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

void LocalizedMeshTextFontMapping::Describe(TypeOf<LocalizedMeshTextFontMapping>& type)
{
    type.Field("OriginalFont", &LocalizedMeshTextFontMapping::OriginalFont);
    type.Field("Substitution", &LocalizedMeshTextFontMapping::Substitution);
}

void LanguageDefinition::Describe(TypeOf<LanguageDefinition>& type)
{
    using T = LanguageDefinition;
    type.Field("LanguageCode", &T::LanguageCode);
    type.Field("LanguageNameLocID", &T::LanguageNameLocID);
    type.Field("SpreadsheetAudioColumn", &T::SpreadsheetAudioColumn);
    type.Field("SpreadsheetUIColumn", &T::SpreadsheetUIColumn);
    type.Field("UIFont", &T::UIFont);
    type.Field("UIFontMeshText", &T::UIFontMeshText);
    type.Field("UIFontScale", &T::UIFontScale);
    type.Field("SubtitlesFont", &T::SubtitlesFont);
    type.Field("InputMapperLanguageFile", &T::InputMapperLanguageFile);
    type.Field("FlagImage", &T::FlagImage);
    type.Field("SteamLanguageID", &T::SteamLanguageID);
    type.Field("OutlineMultiplier", &T::OutlineMultiplier);
    type.Field("IsLogographic", &T::IsLogographic);
    type.Field("PS4LanguageID", &T::PS4LanguageID);
    type.Field("PS4LanguageCode", &T::PS4LanguageCode);
    type.Field("PS4GamePresence", &T::PS4GamePresence);
    type.Field("XboxOneLanguageCode", &T::XboxOneLanguageCode);
    type.Field("SwitchLanguageCode", &T::SwitchLanguageCode);
    type.Field("MeshTextFontRemaps", &T::MeshTextFontRemaps);
}

std::shared_ptr<Font> LanguageDefinition::GetMeshTextFontFor(const std::shared_ptr<Font>& originalFont) const
{
    // Fonts are compared by pointer, so only the very same Font object matches. The first match
    // wins, even if its Substitution is null; UIFontMeshText is then not tried.
    for (const LocalizedMeshTextFontMapping& mapping : MeshTextFontRemaps)
        if (mapping.OriginalFont == originalFont)
            return mapping.Substitution;
    return UIFontMeshText;
}

} // namespace tarnwick
