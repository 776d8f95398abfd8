#include "Classes/UI/Base/PlayerInfoFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr float pulseScale = 1.3f, pulseSeconds = 0.2f, restSeconds = 0.1f;
constexpr float openSeconds = 0.15f, foldSeconds = 0.1f;

}  // namespace

void PlayerInfoFrame::bindStore(Store& store, const std::string& canvas, int resource) {
    find(store.canvas, canvas);
    find(store.label, canvas + ".Label");
    find(store.icon, canvas + ".Image");
    find(store.maxLabel, canvas + ".MaxLabel");
    find(store.bar, canvas + ".ProImg");
    store.icon->setTag(resource);
    onClick(store.icon, &PlayerInfoFrame::_IconClick, Silent);
    store.number.attach(store.label, [&store](int value) { store.bar->SetRatio(value, store.capacity()); });
}

void PlayerInfoFrame::_initUI() {
    BaseFrame::_initUI();
    if (!optional("PlayerBaseInfo")) return;
    bindStores("PlayerBaseInfo.AttrCanvs.MoneyCanvs", "PlayerBaseInfo.AttrCanvs.CrystalCanvs");

    m_panelButton = optional<D_Image>("PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
    m_panel = optional<D_Canvas>("PlayerBaseInfo.CanvasResInfo");
    if (m_panelButton) onClick(m_panelButton, &PlayerInfoFrame::_showResClick);
    if (m_panel) {
        m_panel->setVisible(false);
        m_panel->setAnchor({1, 1});
    }
    m_shopButton = optional<D_Canvas>("PlayerBaseInfo.AttrCanvs.ShowGoldBtnCanvs");
    if (m_shopButton) onClick(m_shopButton, &PlayerInfoFrame::_showGoldClick);
}

void PlayerInfoFrame::bindStores(const std::string& money, const std::string& crystal) {
    m_money.amount = [] { return int(GetMainPlayer()->GetMoney()); };
    m_money.capacity = [] { return int(GetMainPlayer()->GetMaxMoney()); };
    m_crystal.amount = [] { return int(GetMainPlayer()->GetCrystal()); };
    m_crystal.capacity = [] { return int(GetMainPlayer()->GetMaxCrystal()); };
    bindStore(m_money, money, Resource::Coins);
    bindStore(m_crystal, crystal, Resource::Dew);
}

// Numbers that were still running when the screen closed have their final values when it opens again.
void PlayerInfoFrame::_initData() {
    for (Store* store : {&m_money, &m_crystal})
        if (store->number.isRunning()) store->number.set(store->amount());
}

// --- The bar

void PlayerInfoFrame::UpdatePlayerInfoData(int type, bool animated) {
    constexpr uint32_t TextNotKnownYet = 37055;
    if (!m_money.canvas) return;
    switch (type) {
        case MoneyChanged: update(m_money, animated); break;
        case MaxMoneyChanged: updateCapacity(m_money); break;
        case CrystalChanged: update(m_crystal, animated); break;
        case MaxCrystalChanged: updateCapacity(m_crystal); break;
        case CreditChanged:
            if (auto* label = optional<D_Label>("PlayerBaseInfo.CashCanvs.Label")) {
                const int credits = GetMainPlayer()->GetCredit();
                label->SetText(credits < 0 ? GetTextInfo(TextNotKnownYet) : amountText(credits));
            }
            break;
        case HonorChanged:
            if (auto* label = optional<D_Label>("PlayerBaseInfo.HonorCanvs.Label"))
                label->SetText(amountText(GetMainPlayer()->GetHonorPoint()));
            break;
        default: break;  // the bar doesn't show the other values
    }
    SetShowGoldVisible();
}

void PlayerInfoFrame::update(Store& store, bool animated) {
    if (!animated || !IsShow() || !store.canvas->IsVisibleEx()) {
        store.number.set(store.amount());
        return;
    }
    store.icon->stopActions();
    store.icon->setScale(1);
    store.icon->setOpacity(255);
    auto* grow = ScaleBy::create(pulseSeconds, pulseScale);
    store.icon->run(RepeatForever::create(Sequence::create({grow, grow->reverse()})));
    store.number.runTo(store.amount(), [&store] {
        store.icon->stopActions();
        store.icon->run(ScaleTo::create(restSeconds, 1));
    });
}

void PlayerInfoFrame::updateCapacity(Store& store) {
    store.maxLabel->SetText(mostText(amountText(store.capacity())));
    store.bar->SetRatio(store.amount(), store.capacity());
}

void PlayerInfoFrame::SetShowGoldVisible() {
    if (!m_shopButton) return;
    const auto low = [](const Store& store) { return store.amount() * 2.0 < store.capacity(); };
    m_shopButton->setVisible(low(m_money) || low(m_crystal));
}

void PlayerInfoFrame::_showGoldClick(D_Control*) { Screens::show("ShopFrame", {.tab = ShopStores}); }

// --- The panel

void PlayerInfoFrame::_showResClick(D_Control*) { ShowRes(m_panel && !m_panel->isVisible()); }

void PlayerInfoFrame::ShowRes(bool show) {
    if (!IsShow() || !m_panel) return;
    m_panel->stopActions();
    if (show) {
        m_panel->setVisible(true);
        m_panel->setScaleY(0);
        m_panel->run(ScaleTo::create(openSeconds, 1, 1));
        UpdateResInfo();
    } else {
        m_panel->setScaleY(1);
        m_panel->run(Sequence::create({ScaleTo::create(foldSeconds, 1, 0),
                                       Call::create(bind(m_panel, [this] { m_panel->setVisible(false); }))}));
    }
    if (m_panelButton)
        m_panelButton->SetImage(ImgFile,
                                show ? "ui/res/PlayerRes/UpBtn.png" : "ui/res/PlayerRes/DownBtn.png");
}

void PlayerInfoFrame::UpdateResInfo() {
    if (!m_panel) return;
    constexpr std::pair<const char*, Resource::Kind> rows[] = {
        {"HonorCanvs", Resource::Ribbons},      {"ClipCanvs", Resource::Keepsakes},
        {"MeritCanvs", Resource::Thanks},       {"PrestigeCanvs", Resource::Receipts},
        {"BlueCreditCanvs", Resource::BlueInk}, {"RedCreditCanvs", Resource::RedInk}};
    for (auto [name, kind] : rows) {
        auto* canvas = m_panel->Find<D_Canvas>(name);
        const PlayerResource held = GetPlayerRes(kind);
        const int64_t cap = std::max<int64_t>(held.cap, 0);  // without a cap: no bar
        canvas->Find<D_Image>("ProImg")->SetRatio(double(held.value), double(cap));
        canvas->Find<D_Label>("Label")->SetText(amountText(held.value));
        canvas->Find<D_Label>("MaxLabel")->SetText(cap ? amountText(cap) : "");
    }
}
