// The page for a guild's name, notice, banner and the power that applicants need: to found a guild, or to
// change the player's own.
#pragma once

#include <optional>

#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Guild/GuildLook.h"

class D_Canvas;
class D_EditBox;
class MyConsortiaFrame;

class GuildEditor {
public:
    static constexpr int LongestName = IsVelmoraVersion() ? 7 : 16;  // letters in a guild's name

    void attach(MyConsortiaFrame* frame);
    void setText();
    void openToFound() { open(true); }
    void openToEdit() { open(false); }
    void stop() { m_banner.stop(); }  // stops the banner's glow

    // Send the form, after the player has agreed to its price, if any. Meanwhile he may have lost the right
    // to change the guild.
    void DoCreateConsortia() const;
    void DoEditConsortia() const;

private:
    void open(bool founds);
    void openBanners();
    void choose(int banner);
    void showPrices();
    int price() const;  // price of the chosen banner in sparks; 0: free
    void accept();
    std::optional<int32_t> readPower() const;

    MyConsortiaFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;
    D_EditBox *m_name = nullptr, *m_notice = nullptr, *m_power = nullptr;
    BannerView m_banner;
    bool m_founds = true;  // true: the page founds a guild; false: it changes the player's own
};
