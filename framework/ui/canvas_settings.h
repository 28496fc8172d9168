#pragma once

#include "engine/ui/canvas.h"

namespace vantrel {

/// How the canvas of a layer of the screen is set up, for layers whose configuration says so.
struct CanvasSettings {
    enum class PlaneDistanceModes { Automatic = 0, Manual = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(PlaneDistanceModes, Automatic, Manual)

    PlaneDistanceModes PlaneDistanceMode = PlaneDistanceModes::Automatic;
    CanvasMode RenderMode = CanvasMode::Camera;
    bool AutoSetTopLayer = false;  ///< the foremost layer, whatever the name says
    SortingLayer SortingLayerName = SortingLayer::Default;
    int SortingOrder = 0;
    int PlaneDistance = 0;  ///< where it is set by hand

    static constexpr FieldNote fieldNotes[] = {{"SortingOrder", AnyNumber}, {"PlaneDistance", AnyNumber}};

    void InjectSettings(Canvas& canvas) const;
};
BOOST_DESCRIBE_STRUCT(CanvasSettings, (),
                      (PlaneDistanceMode, RenderMode, AutoSetTopLayer, SortingLayerName, SortingOrder,
                       PlaneDistance))

}  // namespace vantrel
