#include "Classes/UI/WorldBoss/WorldBossActivityDonateFrame.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

namespace {

enum : uint32_t { TextAllowed = 110052, TextGives = 110053, TextTotal = 110054 };

// What the player can give. It has a number in each of three enumerations.
struct Gift {
    WB_Resource id;       // for the server, and in the table of donations
    E_RewardType reward;  // for the gift's picture
    Resource::Kind resource;
};
// In the order of `WB_Resource`, and so of `MSG_RESP_WORLDBOSS_SELF::donated`.
constexpr Gift gifts[] = {{WBCoins, RewardMoney, Resource::Coins},
                          {WBDew, RewardCrystal, Resource::Dew},
                          {WBKeepsakes, RewardKeepsakes, Resource::Keepsakes},
                          {WBRibbons, RewardHonor, Resource::Ribbons}};
static_assert(std::size(gifts) == WBResources);

// Returns the limits and the value of a gift; null if the table lacks it.
const T_WB_Donate* rulesOf(const Gift& gift) { return worldTables().GetWorldBossDonateRes(gift.id); }

WorldBossMgr& boss() { return *WorldBossMgr::Instance(); }

}  // namespace

void WorldBossActivityDonateFrame::_initUI() {
    WorldBossActivityFrame::_initUI();
    const std::pair<const char*, int> arrows[] = {{"SelectCanvas.BtnLeft", -1}, {"SelectCanvas.BtnRight", 1}};
    for (auto [button, way] : arrows)
        onClick(button, [this, way = way] { choose((m_gift + way + WBResources) % WBResources); });
    // A tap changes the amount by one step. While a button is held, the changes become larger and larger.
    const std::pair<const char*, int> signs[] = {{"InfoCanvas.minusBtn", -1}, {"InfoCanvas.plusBtn", 1}};
    for (auto [button, way] : signs) {
        get(button)->AppendEvent(EvtTouchDown, engine::bind(this, [this](D_Control*) { m_stride = 1; }));
        onClick(button, [this, way = way] {
            if (m_stride == 1) change(way);  // a button that was held doesn't count once more
        });
        get(button)->AppendEvent(EvtHeld, engine::bind(this, [this, way = way](D_Control*) {
                                     constexpr int faster = 5, fastest = 200;
                                     m_stride = std::min(m_stride * faster, fastest);
                                     change(way * m_stride);
                                 }));
    }
    onClick("BtnDonate", [this] { donate(); });
}

void WorldBossActivityDonateFrame::_setText() {
    WorldBossActivityFrame::_setText();
    setText("InfoCanvas.LeftTitleLabel", TextAllowed);
    setText("InfoCanvas.GetLabel", TextGives);
    setText("InfoCanvas.TotleScoreTitle", TextTotal);
    setText("BtnDonate.Label", Texts::Give);
}

void WorldBossActivityDonateFrame::_initData() {
    m_amount = bounds().least;
    WorldBossActivityFrame::_initData();
}

int64_t WorldBossActivityDonateFrame::owned() const { return GetPlayerRes(gifts[m_gift].resource).value; }

WorldBossActivityDonateFrame::Bounds WorldBossActivityDonateFrame::bounds() const {
    Bounds b;
    const T_WB_Donate* rules = rulesOf(gifts[m_gift]);
    if (!rules) return b;
    const auto [smallest, most] = rules->section;
    b.step = std::max(smallest, 1);
    b.allowed = std::max<int64_t>(int64_t(most) - boss().self().donated[m_gift], 0);
    if (!b.allowed || owned() < b.step) return b;
    b.most = std::min(owned() / b.step * b.step, b.allowed);
    b.least = std::min(b.step, b.most);
    return b;
}

void WorldBossActivityDonateFrame::choose(int gift) {
    m_gift = gift;
    m_amount = bounds().least;
    showActivity();
}

void WorldBossActivityDonateFrame::change(int64_t steps) {
    m_amount += steps * bounds().step;
    showActivity();
}

void WorldBossActivityDonateFrame::showActivity() {
    const Bounds b = bounds();
    m_amount = std::clamp(m_amount, b.least, b.most);
    const T_WB_Donate* rules = rulesOf(gifts[m_gift]);
    setPicture("SelectCanvas.ImgRes", pictureOf({gifts[m_gift].reward}).icon);
    setText("SelectCanvas.NumLabel", WorldBossMgr::FormatThousandsSeparator(owned()));
    setText("InfoCanvas.LeftResLabel", WorldBossMgr::FormatThousandsSeparator(b.allowed));
    // If the player can't give anything, the smallest amount is shown in red.
    auto* chosen = get<D_Label>("InfoCanvas.haveNum");
    chosen->SetText(WorldBossMgr::FormatThousandsSeparator(m_amount >= b.step ? m_amount : b.step));
    chosen->SetColor(m_amount >= b.step ? White : Red);
    const float points = float(m_amount) * (rules ? rules->rate : 0);
    setText("InfoCanvas.ScoreLabel", WorldBossMgr::FormatThousandsSeparator(int64_t(points)));
    setText("InfoCanvas.TotleScore", WorldBossMgr::FormatThousandsSeparator(boss().self().donation));
    enable("InfoCanvas.minusBtn", m_amount > b.least);
    enable("InfoCanvas.plusBtn", m_amount < b.most);
    get("BtnDonate")->SetTouchEnable(m_amount > 0);
    get<D_Image>("BtnDonate.bkg")->SetGray(!m_amount);
    // If the boss takes no gifts now, shows why in place of the button.
    const uint32_t why = boss().whyNotNow(WBDonation);
    show("BtnDonate", !why);
    show("WhyNotLabel", why);
    if (why) setText("WhyNotLabel", why);
    for (const char* part : {"InfoCanvas.LeftTitleLabel", "InfoCanvas.LeftResLabel"}) show(part, !why);
}

void WorldBossActivityDonateFrame::donate() {
    if (const uint32_t why = boss().whyNotNow(WBDonation)) return say(why);
    RequestDonateres(gifts[m_gift].id, uint32_t(m_amount));
}
