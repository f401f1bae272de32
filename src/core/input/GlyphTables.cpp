/*
 * Turns three tab-separated texts into maps that lead from a button to the path of its picture.
 * eachRow cuts a text into trimmed cells, and the readers build entries from them, leaving out
 * rows whose numbers do not parse. If two rows have the same key, the later one wins.
 */
#include "core/input/GlyphTables.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
/// Passes the trimmed cells of each line below the header to `read`. Missing cells are empty.
template <class Read>
void eachRow(std::string_view text, size_t columns, Read&& read)
{
    std::vector<std::string> lines = Split(text, '\n');
    for (size_t i = 1; i < lines.size(); ++i)
    {
        std::vector<std::string> cells = Split(lines[i], '\t');
        // Also cuts off surplus cells, so a reader can index up to `columns` - 1 on every line,
        // even a blank one.
        cells.resize(columns);
        for (std::string& cell : cells)
            cell = Trim(cell);
        if (!cells[0].empty())
            read(cells);
    }
}
} // namespace

std::string GlyphTables::GuidIdentifierTuple(std::string_view joystickGuid, int elementIdentifierId)
{
    // Table rows and lookups both build their keys here, so a new format would change both alike.
    return ReadGuid(joystickGuid) + std::to_string(elementIdentifierId);
}

std::map<std::string, ControllerIconEntry> GlyphTables::ReadControllers(std::string_view text)
{
    std::map<std::string, ControllerIconEntry> icons;
    eachRow(text, 7,
            [&](const std::vector<std::string>& cells)
            {
                const std::string guid = ReadGuid(cells[2]);
                const std::optional<int> id = ToInt(cells[3]), type = ToInt(cells[5]);
                // The cells are not in the order of the fields: cells[0] is the
                // EditorControllerName and cells[1] the ControllerName.
                if (!guid.empty() && id && type)
                    icons[GuidIdentifierTuple(guid, *id)] = {guid, *id, cells[4], cells[1], cells[0], *type, cells[6]};
            });
    return icons;
}

std::map<int, KeyboardIconEntry> GlyphTables::ReadKeyboard(std::string_view text)
{
    std::map<int, KeyboardIconEntry> icons;
    eachRow(text, 3,
            [&](const std::vector<std::string>& cells)
            {
                // A row without a path is dropped, so a lookup of that key ends without a picture.
                if (std::optional<int> code = ToInt(cells[1]); code && !cells[2].empty())
                    icons[*code] = {cells[0], *code, cells[2]};
            });
    return icons;
}

std::map<int, MouseIconEntry> GlyphTables::ReadMouse(std::string_view text)
{
    std::map<int, MouseIconEntry> icons;
    eachRow(text, 3,
            [&](const std::vector<std::string>& cells)
            {
                if (std::optional<int> id = ToInt(cells[1]); id && !cells[2].empty())
                    icons[*id] = {cells[0], *id, cells[2]};
            });
    return icons;
}

} // namespace tarnwick
