// A picture: icons, portraits, bars. Fits it to the control, greys it, cuts it, plays a few frames.
#pragma once

#include "Classes/Widgets/D_Control.h"
#include "engine/render/Carriers.h"

namespace engine {
class Image;
}

// How a picture fills its control: as large as it fits without being distorted, on the whole area, or at its
// own size.
enum D_ImgSizeMode { SizeFit = 0, SizeStretch = 1, SizeNatural = 2 };

class D_Image : public D_Control, public engine::ColorCarrier {
public:
    D_Image(float width, float height) : D_Image(width, height, CtrlImage) {}
    ~D_Image() override;

    // The new picture isn't grey: call `SetGray` after `SetImage`.
    void SetImage(D_CtrlImgType kind, const std::string& name);
    void SetImage(const std::string& file) { SetImage(ImgFile, file); }
    // Shows a picture that is already decoded. It stays loaded while the control is hidden.
    void SetImage(const engine::Image& image);
    void ClearImage();
    const Picture& GetImage() const { return m_picture; }  // empty for a decoded picture

    void SetSizeMode(D_ImgSizeMode mode);
    D_ImgSizeMode GetSizeMode() const { return m_sizeMode; }
    void SetGray(bool gray) override;
    bool IsGray() const { return m_gray; }
    // Shows a part of the picture. `width` and `height` are in the control's units: a bar at half is (0, 0,
    // width / 2, height). `x` and `y` are in the picture's pixels. If `height` isn't the control's, the
    // lowest part of the picture is shown, whatever `y` is.
    void SetImageRect(float x, float y, float width, float height);
    // Shows the first `part` of `whole` of the picture, for bars; nothing if `whole` is 0.
    void SetRatio(double part, double whole);

    void AppendAnimFrame(D_CtrlImgType kind, const std::string& name);
    void SetAnimDelay(float seconds) { m_interval = seconds; }
    // Shows the frames in turn, as often as `passes` says (0: for ever), then the picture from before, and
    // calls `ended`.
    void PlayAnim(const EventHandler& ended = {}, int passes = 1);

    engine::Sprite* sprite() const { return m_sprite; }  // null if no picture is loaded

    void onExit() override;
    void releaseTexture() override;
    void reloadTexture() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void touchCancelled(engine::Touch* touch) override;
    D_Control* Clone() override;

    // These act on the sprite. Without one, the setters do nothing, except `setOpacity`.
    void setColor(engine::Color3 color) override;
    engine::Color3 getColor() const override;
    engine::Color3 getDisplayedColor() const override;
    uint8_t getDisplayedOpacity() const override;
    uint8_t getOpacity() const override;
    void setOpacity(uint8_t opacity) override;
    void setOpacityModifyRGB(bool on) override;
    bool isOpacityModifyRGB() const override;
    bool isCascadeColorEnabled() const override;
    void setCascadeColorEnabled(bool on) override;
    void updateDisplayedColor(engine::Color3 parent) override;
    bool isCascadeOpacityEnabled() const override;
    void setCascadeOpacityEnabled(bool on) override;
    void updateDisplayedOpacity(uint8_t parent) override;

protected:
    D_Image(float width, float height, int type);

private:
    void build();                        // makes the sprite of `m_picture`
    void place(engine::Sprite* sprite);  // shows a new sprite in the control
    void fit(float press = 1);           // `press`: a further scale
    void applyGray();
    void step(float);  // shows the next frame of the animation
    void endAnim();

    engine::Ptr<engine::Sprite> m_sprite;
    Picture m_picture;
    D_ImgSizeMode m_sizeMode = SizeStretch;
    bool m_gray = false;
    bool m_isSpriteGray = false;  // differs from `m_gray` until `applyGray`
    uint8_t m_opacity = 255;

    // --- The animation
    std::vector<Picture> m_frames;
    float m_interval = 0;
    int m_frame = -1;  // the next frame to show; -1 while nothing plays
    int m_passes = 1, m_passesDone = 0;
    Picture m_pictureBefore;
    EventHandler m_ended;
};
