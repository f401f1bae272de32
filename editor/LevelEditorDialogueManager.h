#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Tags of one subject.
struct LevelDialogueTagCollection
{
    std::string CollectionName;
    std::vector<std::string> Tags;
};

/// The tags by which an author says what his level is like, so that the commentators can introduce it: for the tag
/// "Lava" they say the speech sequence "LevelIntro-tag_Lava".
class LevelEditorDialogueManager : public Singleton<LevelEditorDialogueManager>
{
public:
    /// A line of titles; then lines with the name of a collection or nothing, a tab, and a tag.
    static constexpr const char* SpreadsheetPathUnderAssets = "Data/LevelEditorDialogueTags/Sheet1";

    void Initialize() { _tagCollections = ParseSpreadSheet(); }
    /// Throws std::runtime_error when the sheet is missing or has a tag before any collection.
    static std::vector<LevelDialogueTagCollection> ParseSpreadSheet();
    const std::vector<LevelDialogueTagCollection>& GetLevelDialogueTagCollections() const { return _tagCollections; }
    /// Empty when there are none.
    std::string GetRandomTag() const;

private:
    std::vector<LevelDialogueTagCollection> _tagCollections;
};

} // namespace tarnwick
