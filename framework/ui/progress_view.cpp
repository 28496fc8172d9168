/*
 * Turns a current and a maximum value into the fill of an image and a line of text, either of
 * which may be absent.
 */
#include "framework/ui/progress_view.h"

#include <charconv>

namespace vantrel {

/// The number with as many digits behind the point as it has.
static std::string NumberText(float value) {
    char digits[64];
    const auto end = std::to_chars(digits, digits + sizeof(digits), value, std::chars_format::fixed).ptr;
    return {digits, end};
}

void ImageProgressView::SetProgress(float current, float maximum) {
    const float part = maximum > 0 ? current / maximum : 0;
    if (_image) _image->SetFillAmount(part);
    if (!_progressTxt) return;
    // The percentage is cut, not rounded: 2 of 3 gives 66.67 and shows "66". A maximum of 0 or
    // less shows 0.
    const std::string value =
        _progressType == ProgressType::Percent
            ? std::to_string(static_cast<int>(maximum > 0 ? current * 100 / maximum : 0)) + _percentSuffix
            : NumberText(current) + _delimiter + NumberText(maximum);
    _progressTxt->SetText(_progressPrefix + " " + value + " " + _progressSuffix);
}

}  // namespace vantrel
