#include "core/localization/TextsOfLastTime.h"
#include "core/localization/StringTable.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsData.h"
#include "engine/world/App.h"

namespace tarnwick
{

void TextsOfLastTime::Load()
{
    SettingsData saved;
    if (DataRepository* store = DataRepository::Instance())
        store->TryLoad("SettingsData", saved);
    const Resources& resources = App::Current().Resources;
    for (const std::string& language : {saved.UILanguageID.value_or(""), std::string("en")})
        if (_texts.empty())
            _texts = ReadStringTable(resources.Text("localization/Texts-" + language).value_or(""));
}

std::string TextsOfLastTime::operator()(const std::string& id) const
{
    const auto text = _texts.find(KeyOfString(id));
    return text == _texts.end() ? id : text->second;
}

} // namespace tarnwick
