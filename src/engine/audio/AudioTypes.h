#pragma once

namespace tarnwick
{

class Types;
void AddAudioTypes(Types& types);

} // namespace tarnwick
