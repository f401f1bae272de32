#pragma once

namespace tarnwick
{

class Types;

void AddAudienceTypes(Types& types);

} // namespace tarnwick
