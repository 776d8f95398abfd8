// The savings bank on the page of events: it shows how much is saved, and lets the player buy or collect it.
#include <algorithm>

#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/ActivityPages.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextBank = 1914,
    TextSaved = 1916,
    TextNotForSale = 1917,
    TextEmptied = 1918,
    TextLevel = 1927
};

class SavingBankPanel : public TwoPages {
    using Info = MSG_RESP_AC_TAG_SAVINGBANK_INFO;
    static constexpr int RewardCells = 6;
    static constexpr int FullBank = 3;  // number of the picture that shows the contents of a full bank

public:
    std::optional<Caption> caption(int mark) const override { return captionOf<Info>(mark); }
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        TwoPages::attach(screen, canvas);
        onTap(canvas->Find("MainCanvas.Btn"), &screen, [this] { tap(); });
    }
    void setText() override {
        m_canvas->SetText("MainCanvas.Label", TextLevel);
        m_canvas->SetText("MainCanvas.Btn.Buy.Label", TextBank);
    }
    void show(int mark, const Caption& caption, bool reset) override;
    static void gained(const MSG_RESP_AC_SAVINGBANK_GAIN& m);
    static void stateChanged(const MSG_RESP_AC_SAVINGBANK_UPDATESTATUS& m);

protected:
    void fill(int mark) override;
    uint32_t title() const override { return TextLevel; }

private:
    void tap();
    // A bank's picture, and its contents, which are drawn over it. `filled`: from 1 to `FullBank`.
    static std::string picture(int bank) { return formatText("ui/res/ActivityEx/saving_%d.png", bank); }
    static std::string contents(int bank, int filled) {
        return formatText("ui/res/ActivityEx/saving_%d_%d.png", bank, filled);
    }
};

void SavingBankPanel::show(int mark, const Caption& caption, bool reset) {
    if (reset) turnTo(FirstPage);
    const Info info = *activities->get<Info>(mark);
    auto* main = m_canvas->Find<D_Canvas>("MainCanvas");
    main->SetText("Content", caption.about);
    main->SetText("Num", formatText(GetTextInfo(TextSaved), info.saved, info.capacity));
    main->SetText("TipLabel", text(info.tip));
    main->SetPicture("Img", picture(info.picture));
    main->Show("FillImg", info.saved);
    const double filled = info.capacity ? double(info.saved) * FullBank / info.capacity : FullBank;
    main->SetPicture("FillImg", contents(info.picture, std::clamp(int(filled), 1, FullBank)));
    const bool isPaid = info.state == Info::Ready || info.state == Info::Taken;
    main->Show("Btn.Label", isPaid);
    main->SetText("Btn.Label", info.state == Info::Taken ? Texts::Collected : TextBank);
    main->Show("Btn.Buy", !isPaid);
    main->SetText("Btn.Buy.Num", GiftBagFrame::fullPrice(info.currency, info.price));
    main->Find("Btn")->SetGray(info.state == Info::NotForSale || info.state == Info::Taken);
    showList(main->Find<D_Canvas>("Rewards"),
             Message::entries(info.rewards, std::min<int>(info.rewardCount, RewardCells)));
}

void SavingBankPanel::fill(int mark) {
    const auto all = activities->get<MSG_RESP_AC_TAG_SAVINGBANK_REWARD_INFO>(mark);
    m_list->Build(all ? std::min<int>(all->count, std::size(all->levels)) : 0);
    for (int i = 0; i < m_list->Count(); ++i) {
        const auto& level = all->levels[i];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->SetText("Num", std::to_string(level.amount));
        row->SetPicture("Img", picture(level.picture));
        row->SetPicture("FillImg", contents(level.picture, FullBank));
        row->Show("Bkg", level.id == all->current);
        showList(row->Find<D_Canvas>("Rewards"), Message::entries(level.rewards, level.rewardCount));
    }
}

void SavingBankPanel::tap() {
    const auto info = activities->get<Info>(activities->selectedMark);
    if (!info) return;
    switch (Info::State(info->state)) {
        case Info::NotForSale: return say(TextNotForSale);
        case Info::ForSale: return PlatformImpl::getInstance()->BuyItem(int(info->product), ownId());
        case Info::Ready:
            if (playerMail->ChecktGoodsEmailCount()) RequestAcSavingBankGain(info->mark);
            return;
        case Info::Taken: break;
    }
    say(TextEmptied);
}

void SavingBankPanel::gained(const MSG_RESP_AC_SAVINGBANK_GAIN& m) {
    using Reply = MSG_RESP_AC_SAVINGBANK_GAIN;
    if (eventHasEnded(m.result)) return page().Close();
    if (m.result == Reply::MailFull) return Mail::openFullMail();
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->change<Info>(m.mark, [&](Info& info) {
        info.state = m.state;
        if (m.state == Info::Taken) return;
        info.picture = m.picture;
        info.saved = m.saved;
        info.capacity = m.capacity;
        info.price = m.price;
        info.product = m.product;
        info.rewardCount = std::min<uint8_t>(m.rewardCount, std::size(info.rewards));
        std::copy_n(m.rewards, info.rewardCount, info.rewards);
    });
    page().recordChanged(m.mark);
    if (!page().isChosen(m.mark) || (m.result != ActivityDone && m.result != Reply::AlsoDone)) return;
    auto* main = page().canvasOf(SavingBankActivity)->Find<D_Canvas>("MainCanvas");
    main->Find("Btn")->markAsNew();  // ignores a tap for the old bank, since the next one may cost money
    page().fly(
        flightsFrom(main->Find<D_Canvas>("Rewards"), goodsOf(Message::entries(m.gained, m.gainedCount))));
}

void SavingBankPanel::stateChanged(const MSG_RESP_AC_SAVINGBANK_UPDATESTATUS& m) {
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    activities->change<Info>(m.mark, [&](Info& info) { info.state = m.state; });
    page().recordChanged(m.mark);
}

}  // namespace

std::unique_ptr<ActivityPanel> makeSavingBankPanel() { return std::make_unique<SavingBankPanel>(); }

void InstallSavingBank() {
    Messages::on<MSG_RESP_AC_SAVINGBANK_GAIN>(SavingBankPanel::gained);
    Messages::on<MSG_RESP_AC_SAVINGBANK_UPDATESTATUS>(SavingBankPanel::stateChanged);
}
