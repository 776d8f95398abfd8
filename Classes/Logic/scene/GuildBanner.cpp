#include "Classes/Logic/scene/GuildBanner.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

namespace {

constexpr int Glow[] = {22, 23};                 // effects that let a banner glow
constexpr float Large = 2.8f, LargeName = 3.8f;  // large enough to be read with the whole town in view
constexpr float Width = 62.5f * Large, Height = 60.5f * Large, NameWidth = 250 * LargeName;
constexpr float BossWidth = 113.25f * Large, BossHeight = 99 * Large;
constexpr float Above = 60;                       // height above the middle of the house
constexpr int PictureOrder = 10, NameOrder = 11;  // the name is drawn over the pictures

}  // namespace

bool GuildBanner::update(INode& house, const MSG_RESP_CONSORTIAMYSELF& guild, bool mine) {
    const bool pending = guild.guildId == GuildNotKnownYet;  // the server hasn't answered yet
    const std::string name = text(guild.name);
    const T_CorpsBannerInfo* banner = guildTables().GetCorpsBannerInfo(guild.banner);
    if (!pending && (guild.guildId == NoGuild || name.empty() || !banner)) {
        stopGlow();
        if (m_canvas) m_canvas->setVisible(false);
        m_banner = 0;
        return false;
    }
    if (!m_canvas) build(house);
    m_canvas->setVisible(true);
    if (pending) {
        if (!m_banner)
            m_canvas->Find<D_Image>("CanvasItem.CorpsBanner")
                ->SetImage("ui/res/Consortia/consortia_loading.png");
        return false;
    }

    // In the guild's own domain, the banner needs no name.
    const bool inDomain = house.GetNodeId() == ClubHouses::Flagpole;
    m_canvas->Find<D_Label>("CanvasItem.LabelName")->SetText(inDomain ? "" : name);
    if (m_banner != banner->ID) showBanner(*banner);
    if (mine) showBoss(guild.bossOpen);
    return mine && guild.bossOpen;
}

// Adds the flag's controls. The house's pictures are enlarged on the map, so that its children have to be
// made smaller.
void GuildBanner::build(INode& house) {
    m_scale = house.getScale() ? 1 / house.getScale() : 1;
    const auto width = float(int(Width * m_scale)), height = float(int(Height * m_scale));
    auto canvas = makeControl<D_Canvas>(width, height);
    canvas->setPosition(-width / 2, Above * m_scale);
    house.addChild(canvas, 0, Tag);
    m_canvas = canvas;
    m_banner = 0;
    for (int& effect : m_glow) effect = -1;  // the effects were deleted with the old node

    auto inner = makeControl<D_Canvas>(width, height);
    inner->setZ(NameOrder);  // draws the name over the boss
    canvas->Append(inner, "CanvasItem");
    auto picture = makeControl<D_Image>(width, height);
    picture->SetSizeMode(SizeStretch);
    picture->setZ(PictureOrder);
    inner->Append(picture, "CorpsBanner");

    // Drawn at its full size and then shrunk, so that it stays sharp.
    const float line = float(g_FontFixed + 16) * LargeName;
    auto label = makeControl<D_Label>(NameWidth, line);
    label->SetBmpFont("font_1.fnt");
    label->SetFontSize(line);
    label->SetColor({255, 255, 255});
    label->setScale(m_scale);
    constexpr float below = 14;  // below the tip of the banner
    // Corrects the position, since the name is scaled about its middle.
    const float sinks = line * (1 - m_scale) / 2;
    label->setPosition((width - NameWidth) / 2, -sinks - below);
    label->setZ(NameOrder);
    inner->Append(label, "LabelName");
}

void GuildBanner::showBanner(const T_CorpsBannerInfo& banner) {
    auto picture = m_canvas->Find<D_Image>("CanvasItem.CorpsBanner");
    stopGlow();
    picture->SetImage(banner.ImageIcon);
    m_banner = banner.ID;
    // Banners that have a price glow.
    if (banner.Cash < 1) return;
    static_assert(std::size(Glow) == std::extent_v<decltype(m_glow)>);
    for (size_t i = 0; i < std::size(Glow); ++i)
        m_glow[i] = UIEffectPlayer::GetInstance()->PlayEffect(Glow[i], picture, {}, {.onMap = true});
}

void GuildBanner::stopGlow() {
    for (int& effect : m_glow)
        if (int playing = std::exchange(effect, -1); playing != -1)
            UIEffectPlayer::GetInstance()->StopEffect(playing);
}

void GuildBanner::showBoss(bool open) {
    D_Control* boss = m_canvas->GetControl("ImgBoss");
    if (open && !boss) {
        auto picture = makeControl<D_Image>(BossWidth * m_scale, BossHeight * m_scale);
        picture->SetSizeMode(SizeStretch);
        picture->SetImage("ui/res/Consortia/ico_boss.png");
        picture->setZ(PictureOrder);
        m_canvas->Append(picture, "ImgBoss");
        picture->setPosition(float(m_canvas->Width() - picture->Width()) / 2,
                             float(m_canvas->Height() - picture->Height()) / 2);
        boss = picture;
    }
    if (boss) boss->setVisible(open);
    m_canvas->Find("CanvasItem.CorpsBanner")->setVisible(!open);
}
