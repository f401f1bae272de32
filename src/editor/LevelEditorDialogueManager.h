#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The tags that belong to one subject.
struct LevelDialogueTagCollection
{
    std::string CollectionName;
    std::vector<std::string> Tags;
};

/// The tags with which authors describe a level, so that the commentators can introduce it. For the tag "Lava", they
/// say the speech sequence "LevelIntro-tag_Lava".
class LevelEditorDialogueManager : public Singleton<LevelEditorDialogueManager>
{
public:
    /// The first line has the column titles. Each further line has the name of a collection or nothing, a tab, and a
    /// tag.
    static constexpr const char* SpreadsheetPathUnderAssets = "Data/LevelEditorDialogueTags/Sheet1";

    void Initialize() { _tagCollections = ParseSpreadSheet(); }
    /// Throws std::runtime_error if the sheet is missing, or if it has a tag before the first collection.
    static std::vector<LevelDialogueTagCollection> ParseSpreadSheet();
    const std::vector<LevelDialogueTagCollection>& GetLevelDialogueTagCollections() const { return _tagCollections; }
    /// Empty if there are no tags.
    std::string GetRandomTag() const;

private:
    std::vector<LevelDialogueTagCollection> _tagCollections;
};

} // namespace tarnwick
