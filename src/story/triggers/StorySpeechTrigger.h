#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Starts a speech when the player passes. Works only once.
class StorySpeechTrigger : public Component
{
public:
    /// The id of a sequence in the speech sheets.
    std::string SpeechID;

    static void Describe(TypeOf<StorySpeechTrigger>& type);

    void OnCreated() override;
    void OnTriggerEnter(Collider& other) override;
};

} // namespace tarnwick
