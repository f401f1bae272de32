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

/// The keyboard that a map was made for may have another layout than the present one. Its layout is stored beside it.
std::string layoutKeyOf(const std::string& key) { return key + ".Layout"; }

KeyboardLayout readLayout(const std::string& text)
{
    const Controller sample(0, ControllerKind::Keyboard, {});
    std::map<std::string, std::string> names;
    ReadRecord(App::Current().Types, text, names);
    KeyboardLayout layout;
    for (const auto& [american, key] : names)
        if (const int from = sample.ElementNamed(american), to = sample.ElementNamed(key); from > 0 && to > 0)
            layout[static_cast<Key>(from)] = static_cast<Key>(to);
    return layout;
}

std::string writeLayout(const KeyboardLayout& layout)
{
    std::map<std::string, std::string> names;
    for (const auto& [american, key] : layout)
        names[KeyLabel(american)] = KeyLabel(key);
    return WriteRecord(App::Current().Types, names, RecordStyle::Plain);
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
        const std::string layout = layoutKeyOf(key);
        const Input& input = app.Get<Input>();
        ControlMap read{.Kind = map.Kind, .Mappings = ReadMappings(input, map.Kind, texts)};
        if (HasKey(layout))
            input.FollowLayout(read, readLayout(GetString(layout)));
        map.Mappings = std::move(read.Mappings);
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
        {
            const std::string key = keyOf(*player, map);
            SetString(key, WriteRecord(app.Types, WriteMappings(input, map.Kind, map.Mappings), RecordStyle::Plain));
            if (map.Kind == ControllerKind::Keyboard)
                SetString(layoutKeyOf(key), writeLayout(input.Layout()));
        }
    CommitSave();
}

} // namespace tarnwick
