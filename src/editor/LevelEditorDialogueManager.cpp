#include "editor/LevelEditorDialogueManager.h"
#include "engine/base/Text.h"

namespace tarnwick
{

std::vector<LevelDialogueTagCollection> LevelEditorDialogueManager::ParseSpreadSheet()
{
    const std::optional<std::string> sheet = App::Current().Resources.Text(SpreadsheetPathUnderAssets);
    if (!sheet)
        throw std::runtime_error(std::string("there is no sheet '") + SpreadsheetPathUnderAssets + "'");
    std::vector<LevelDialogueTagCollection> collections;
    const std::vector<std::string> lines = Split(*sheet, '\n');
    for (size_t i = 1; i < lines.size(); ++i)
    {
        const std::vector<std::string> cells = Split(lines[i], '\t');
        if (const std::string name = Trim(cells[0]); !name.empty())
            collections.push_back({.CollectionName = name, .Tags = {}});
        const std::string tag = cells.size() > 1 ? Trim(cells[1]) : "";
        if (tag.empty())
            continue;
        if (collections.empty())
            throw std::runtime_error("the tag '" + tag + "' belongs to no collection");
        collections.back().Tags.push_back(tag);
    }
    return collections;
}

std::string LevelEditorDialogueManager::GetRandomTag() const
{
    std::vector<std::string> all;
    for (const LevelDialogueTagCollection& collection : _tagCollections)
        all.insert(all.end(), collection.Tags.begin(), collection.Tags.end());
    return all.empty() ? "" : Chance().Pick(all);
}

} // namespace tarnwick
