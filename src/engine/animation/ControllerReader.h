#pragma once
#include "engine/animation/AnimatorController.h"

namespace tarnwick
{

class App;

/// Reads an .animator file, including the files that it is based on. See docs/animation.md for the format.
class ControllerReader
{
public:
    ControllerReader(App& app, std::string file) : _app(app), _file(std::move(file)) {}
    std::shared_ptr<AnimatorController> Read(const std::string& text);

private:
    /// A state, or a group of states, while the file is being read.
    struct Draft
    {
        const Node* Source;
        const Draft* Group; // the group that contains it
        std::string Path;
        int State; // for a group: its initial state
        bool IsGroup;
    };

    Node parse(const std::string& file, const std::string& text);
    void readLayer(std::string name, const Node& node);
    int readGroup(const Node& node, const Draft& group, AnimatorController::Layer& layer);
    void readMotion(const std::string& name, const Node& node, AnimatorController::State& state);
    void readTransitions(const Draft& draft, AnimatorController::Layer& layer);
    void addTransition(const Draft& of, const Node& node, int to, float at, const Node* when,
                       AnimatorController::State& state);
    AnimatorController::Condition readCondition(std::string_view text, const Node& at);
    std::shared_ptr<AnimationClip> findClip(const Node& node, const std::string& name);
    int addClip(std::shared_ptr<AnimationClip> clip);
    int parameter(std::string_view name, const Node& at) const;
    int target(const std::string& name, const Node& at, const AnimatorController::Layer& layer) const;
    const Node* inherited(const Draft& draft, const char* member) const;

    /// Returns the file that a node was read from. Each file has its own range of line numbers, so that errors are
    /// reported at the correct place.
    const std::string& fileOf(const Node& node) const;
    [[noreturn]] void fail(const Node& at, const std::string& what) const;
    void expectMembers(const Node& node, std::initializer_list<std::string_view> known) const;
    const std::string& text(const Node& node) const;
    float number(const Node& node) const;

    App& _app;
    std::string _file;
    std::vector<std::string> _files;
    std::shared_ptr<AnimatorController> _made;
    std::vector<const Node*> _patterns;
    std::vector<std::unique_ptr<Draft>> _drafts; // of the layer being read
};

} // namespace tarnwick
