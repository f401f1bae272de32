#pragma once
#include "engine/base/Vector.h"
#include <string>

namespace tarnwick
{

class Object;
class SoundSource;

/// What lower folders ask of the sound manager. Ask through Neighbour<WorldSounds>(); while there is none, all is
/// silent. Sounds are named as in the library; of a set one is picked by chance. A source may be refused, and is the
/// caller's only as long as it plays.
class WorldSounds
{
public:
    virtual ~WorldSounds() = default;
    /// Whether there is room for what would hardly be missed.
    virtual bool ShouldPlayLowPrioritySound() const { return true; }
    virtual SoundSource* PlayAt(const std::string& /*sound*/, const Vector3& /*position*/, float /*distance*/ = 1,
                                float /*pitch*/ = 1)
    {
        return nullptr;
    }
    /// It follows the object.
    virtual SoundSource* PlayOn(const std::string& /*sound*/, Object& /*on*/, float /*distance*/ = 1,
                                float /*pitch*/ = 1)
    {
        return nullptr;
    }
};

} // namespace tarnwick
