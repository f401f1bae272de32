#include "core/audio/AudioLibrary.h"
#include "engine/base/Text.h"

namespace tarnwick
{

void AudioLibrary::Describe(TypeOf<AudioLibrary>& type)
{
#define FIELD(name) type.Field(#name, &AudioLibrary::name);
    AUDIO_LIBRARY(FIELD, FIELD)
#undef FIELD
}

void AudioLibrary::Load()
{
    App& app = App::Current();
    if (Instance())
        return;
    if (AudioLibrary* library = app.Resources.Template<AudioLibrary>("audio/AudioLibrary"))
        return app.World.Instantiate(*library).Self().SurviveLoads();
    app.Log.Warning("The sound library cannot be loaded, so the game uses an empty one");
    app.World.Create("AudioLibrary").Add<AudioLibrary>().Self().SurviveLoads();
}

void AudioLibrary::OnCreated()
{
    Singleton::OnCreated();
    for (const FieldInfo& field : Type().Fields)
    {
        std::string name(field.Name);
        auto* one = field.As<AudioClipDefinition>(this);
        auto* list = field.As<std::vector<AudioClipDefinition>>(this);
        if (name.find("Music") != std::string::npos)
        {
            if (list && list->empty())
                continue;
            _nameToMusicClipDictionary[name] = list ? &list->front() : one;
            _allMusicClipsNames.push_back(name);
            continue;
        }
        if (one)
            _nameToClipDictionary[name] = one;
        else
            _nameToClipsDictionary[name] = list;
        _allClipsNames.push_back(name);
    }
    std::sort(_allClipsNames.begin(), _allClipsNames.end(),
              [](const std::string& a, const std::string& b) { return CompareNames(a, b) < 0; });
}

const AudioClipDefinition* AudioLibrary::GetAudioClip(const std::string& clipName) const
{
    if (auto sound = _nameToClipDictionary.find(clipName); sound != _nameToClipDictionary.end())
        return sound->second;
    auto music = _nameToMusicClipDictionary.find(clipName);
    return music == _nameToMusicClipDictionary.end() ? nullptr : music->second;
}

const std::vector<AudioClipDefinition>* AudioLibrary::GetAudioClips(const std::string& clipName) const
{
    auto found = _nameToClipsDictionary.find(clipName);
    return found == _nameToClipsDictionary.end() ? nullptr : found->second;
}

} // namespace tarnwick
