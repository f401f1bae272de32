#pragma once

namespace tarnwick
{

class Object;

/// What robots' models ask of the cutscene manager. Ask through Neighbour<CutSceneProps>().
class CutSceneProps
{
public:
    virtual ~CutSceneProps() = default;
    /// A flame for the hand of a robot that flies.
    virtual Object* GetHandJetTemplate() const { return nullptr; }
};

} // namespace tarnwick
