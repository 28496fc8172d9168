/*
 * Declares a view whose one setter brings an image and a label to the same progress, with the
 * wording of the label taken from described fields.
 */
#pragma once

#include <string>

#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/base_view.h"

namespace vantrel {

enum class ProgressType { Percent = 0, Relative = 1 };
BOOST_DESCRIBE_ENUM(ProgressType, Percent, Relative)

/// A bar with a text: "30%" or "3 / 10".
class ImageProgressView : public BaseView {
public:
    void SetProgress(float current, float maximum);

private:
    Ref<Image> _image;
    Ref<Label> _progressTxt;
    ProgressType _progressType = ProgressType::Percent;
    // The delimiter is used for Relative only and the percent suffix for Percent only, while
    // prefix and suffix frame both.
    std::string _delimiter = " / ", _percentSuffix = "%", _progressPrefix, _progressSuffix;

public:
    static constexpr FieldNote fieldNotes[] = {{"_progressTxt", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ImageProgressView, (BaseView), (), (),
                         (_image, _progressTxt, _progressType, _delimiter, _percentSuffix, _progressPrefix,
                          _progressSuffix))
};

}  // namespace vantrel
