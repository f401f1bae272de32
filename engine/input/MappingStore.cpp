#include "engine/input/MappingStore.h"
#include "engine/input/Input.h"
#include "engine/input/MappingText.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
std::string keyOf(const InputPlayer& player, const ControlMap& map)
{
    return player.Name + "." + EnumName(map.Kind) + (map.Hardware.empty() ? "" : "." + map.Hardware);
}
} // namespace

bool MappingStore::Read(const InputPlayer& player, ControlMap& map)
{
    App& app = App::Current();
    std::string key = keyOf(player, map);
    if (!HasKey(key))
        return false;
    try
    {
        std::vector<MappingText> texts;
        ReadRecord(app.Types, GetString(key), texts);
        map.Mappings = ReadMappings(app.Get<Input>(), map.Kind, texts);
        return true;
    }
    catch (const DataError& error)
    {
        app.Log.Warning("The stored controls '" + key + "' cannot be read: " + error.what());
        return false;
    }
}

void MappingStore::Load()
{
    Input& input = App::Current().Get<Input>();
    input.Store = this;
    for (const auto& player : input.Players())
        for (ControlMap& map : player->Maps)
            Read(*player, map);
}

void MappingStore::Save()
{
    App& app = App::Current();
    const Input& input = app.Get<Input>();
    for (const auto& player : input.Players())
        for (const ControlMap& map : player->Maps)
            SetString(keyOf(*player, map),
                      WriteRecord(app.Types, WriteMappings(input, map.Kind, map.Mappings), RecordStyle::Plain));
    CommitSave();
}

} // namespace tarnwick
