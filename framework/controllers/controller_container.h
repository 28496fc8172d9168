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

    void Add(std::shared_ptr<BaseController> controller) {
        _childrenControllers.push_back(std::move(controller));
    }
    const std::vector<std::shared_ptr<BaseController>>& Children() const { return _childrenControllers; }

    /// The first controller of exactly this class.
    template <class T>
    T* GetChild(const std::function<bool(const T&)>& predicate = {}) const {
        const auto found = GetChildren<T>(predicate);
        return found.empty() ? nullptr : found.front();
    }
    /// All controllers of exactly this class.
    template <class T>
    std::vector<T*> GetChildren(const std::function<bool(const T&)>& predicate = {}) const {
        std::vector<T*> found;
        for (const auto& child : _childrenControllers) {
            if (!IsExactly(*child, typeid(T))) continue;
            T* match = static_cast<T*>(child.get());
            if (!predicate || predicate(*match)) found.push_back(match);
        }
        return found;
    }
    /// The first controller of exactly this class here, else in the children's own containers.
    template <class T>
    T* GetChildInHierarchy(const std::function<bool(const T&)>& predicate = {}) const {
        if (T* child = GetChild<T>(predicate)) return child;
        for (const auto& child : _childrenControllers) {
            if (T* found = ContainerOf(*child).template GetChildInHierarchy<T>(predicate)) return found;
        }
        return nullptr;
    }
    /// All controllers that are a T, subclasses too.
    template <class T>
    std::vector<T*> GetChildControllersByType() const {
        std::vector<T*> found;
        for (const auto& child : _childrenControllers) {
            if (T* match = dynamic_cast<T*>(child.get())) found.push_back(match);
        }
        return found;
    }

    /// Disposes all of them, class by class, in the order in which the classes first came.
    void Dispose();

private:
    static const ControllerContainer& ContainerOf(BaseController& controller);
    static bool IsExactly(const BaseController& controller, const std::type_info& type);

    std::vector<std::shared_ptr<BaseController>> _childrenControllers;
};

}  // namespace vantrel
