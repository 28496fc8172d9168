#include "framework/ui/progress_view.h"

namespace vantrel {

void ImageProgressView::SetProgress(float current, float maximum) {
    const float part = maximum > 0 ? current / maximum : 0;
    if (_image) _image->SetFillAmount(part);
    if (!_progressTxt) return;
    const std::string value =
        _progressType == ProgressType::Percent
            ? std::to_string(static_cast<int>(maximum > 0 ? current * 100 / maximum : 0)) + _percentSuffix
            : std::to_string(static_cast<int64_t>(current)) + _delimiter +
                  std::to_string(static_cast<int64_t>(maximum));
    _progressTxt->SetText(_progressPrefix + " " + value + " " + _progressSuffix);
}

}  // namespace vantrel
