#pragma once

namespace tarnwick
{

class Types;
void AddSpeechTypes(Types& types);

} // namespace tarnwick
