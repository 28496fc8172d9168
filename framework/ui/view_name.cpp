#include "framework/ui/view_name.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

static constexpr std::string_view PopupMark = "#Popup Id:", CopyMark = "(Clone)";

std::string PopupNameOf(int id, const SceneObject& popup) {
    return std::string(PopupMark) + std::to_string(id) + "  " + ViewNameOf(popup);
}

std::string ViewNameOf(const SceneObject& top) {
    std::string name = top.Name();
    if (name.starts_with(PopupMark)) {
        const size_t idEnd = name.find_first_not_of("0123456789", PopupMark.size());
        name.erase(0, name.find_first_not_of(' ', idEnd));
    }
    const size_t copy = name.find(CopyMark);
    if (copy != std::string::npos) name.erase(copy, CopyMark.size());
    return name;
}

}  // namespace vantrel
