#pragma once

namespace tarnwick
{

class Types;

void AddEditorTypes(Types& types);

} // namespace tarnwick
