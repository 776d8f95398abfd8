// A bar of one or more layers on top of each other, each stretched to its value. It can move to a new value
// step by step. Layers are numbered from 0, the lowest one. Values are limited to the maximum.
#pragma once

#include <map>

#include "Classes/Widgets/D_Control.h"

// How a bar shows its value. Only `D_ProgressEx` has the vertical ones.
enum D_ProgressDir {
    ProgressUp = 0,
    ProgressFromRight = 1,
    ProgressDown = 2,  // full at 0, and empties from the top while the value grows
    ProgressFromLeft = 3,
};

class D_Progress : public D_Control {
public:
    D_Progress(float width, float height);

    // Sets the picture of a layer, whose value is then 0. With -1, or another index without a layer, adds a
    // layer on top.
    void AppendContent(D_CtrlImgType kind, const std::string& name, int index = -1);
    void SetMaximum(int maximum);
    int GetMaximum() const { return m_maximum; }
    void SetContentValue(int value, bool animated = false);  // of all layers
    void SetLayerValue(int value, int index);
    void ModifyContentValue(int delta);  // adds to the value of the lowest layer
    int GetCurrentValue(int index = 0) const;
    void SetDirection(D_ProgressDir direction);
    D_ProgressDir GetDirection() const { return m_direction; }
    // How much smaller the layers are than the control, so that its background forms a frame around them.
    // Call this before you add layers: it doesn't resize existing layers.
    void SetInsideDist(float distance) { m_inside = distance; }
    float GetInsideDist() const { return m_inside; }
    // Gives the bar and its layers the same new size, without the frame of `SetInsideDist`. The layers are
    // full until their next value.
    void ResetSize(float width, float height);

    struct D_ProgressContent {
        int value = 0;
        Picture picture;
        engine::Ptr<engine::NineSlice> node;
    };
    const std::vector<D_ProgressContent>& layers() const { return m_layers; }

    void onEnter() override;
    void onExit() override;
    D_Control* Clone() override;

private:
    void draw(const D_ProgressContent& layer, int value);
    void step(float);

    std::vector<D_ProgressContent> m_layers;
    std::map<int, float> m_shown;  // for each layer that is still moving, the value that it shows
    int m_maximum = 0;
    D_ProgressDir m_direction = ProgressFromLeft;
    float m_inside = 0;
    bool m_animating = false;  // `step` is called each frame
};
