// All soul arms: those that can be had now stand first, then those that the player has.
#pragma once

#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct SoulArmsBaseInfo;

class SoulArmsHallFrame : public FormBase, public Refreshable {
public:
    SoulArmsHallFrame() : FormBase("SoulArmsHall.xml") {}
    static SoulArmsHallFrame* Instance() { return single<SoulArmsHallFrame>(); }

    void Refresh() override;
    void Answered() { m_lock.release(); }
    // Which one is in sight when it opens.
    void SetShowIndexFun(int id) { m_shown = uint16_t(id); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void _InitListBox();
    void _AddItem(D_Canvas* cell, const SoulArmsBaseInfo& kind);
    void btnGetSoulArmsClick(D_Canvas* cell, uint16_t id);
    void explain(const SoulArmsBaseInfo& kind);

    D_ListBox* m_list = nullptr;
    std::vector<const SoulArmsBaseInfo*> m_kinds;
    bool m_ownedOnly = false;
    uint16_t m_shown = 0;
    InnerPop m_info;
    PagedText m_story;
    // The list isn't sorted anew under the finger that has just woken one.
    RequestLock m_lock{[this] { Refresh(); }, RequestLock::Pays};
};
