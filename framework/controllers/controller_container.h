#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

namespace vantrel {

class BaseController;

/// The controllers below a controller or an application state.
class ControllerContainer {
public:
    ControllerContainer() = default;
    ControllerContainer(const ControllerContainer&) = delete;
    ~ControllerContainer();

    void Add(std::shared_ptr<BaseController> controller) { _children.push_back(std::move(controller)); }
    const std::vector<std::shared_ptr<BaseController>>& Children() const { return _children; }

    /// The first of exactly this class.
    template <class T>
    T* GetChild(const std::function<bool(const T&)>& predicate = {}) const {
        for (const auto& child : _children) {
            if (!IsExactly(*child, typeid(T))) continue;
            T* found = static_cast<T*>(child.get());
            if (!predicate || predicate(*found)) return found;
        }
        return nullptr;
    }
    /// All that are a T, subclasses too.
    template <class T>
    std::vector<T*> GetChildControllersByType() const {
        std::vector<T*> found;
        for (const auto& child : _children) {
            if (T* match = dynamic_cast<T*>(child.get())) found.push_back(match);
        }
        return found;
    }

    /// Class by class, in the order in which the classes first came.
    void Dispose();

private:
    static bool IsExactly(const BaseController& controller, const std::type_info& type);

    std::vector<std::shared_ptr<BaseController>> _children;
};

}  // namespace vantrel
