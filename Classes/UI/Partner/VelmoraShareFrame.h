// A card with a picture of the battle, to show around in the partner's apps.
#pragma once

#include <vector>

#include "Classes/UI/Base/FormBase.h"

// Who hears how sharing has ended: in the next frame, of all that came meanwhile.
class IVelmoraShare {
public:
    virtual ~IVelmoraShare();
    void SetShareCompleted(uint8_t result) { m_results.push_back(result); }
    void ShareCompleted();
    virtual void ReSetShareAll() { m_results.clear(); }

    static IVelmoraShare* current();

protected:
    virtual void DoShareCompleted(const std::vector<uint8_t>& results) = 0;
    void receive();  // from now on

private:
    std::vector<uint8_t> m_results;
};

class VelmoraShareFrame : public FormBase, public IVelmoraShare {
public:
    VelmoraShareFrame() : FormBase("VelmoraShare.xml") {}
    static VelmoraShareFrame* Instance() { return single<VelmoraShareFrame>(); }

    // Words go along with the card, which shows what the opener lies over, but not its buttons. The kind is the
    // number of stars.
    void Show(const std::string& words, int kind, BaseFrame* opener);
    void ReSetShareAll() override;
    void LoadFrame() override { ShareCompleted(); }

protected:
    void _initUI() override;
    void _initData() override;
    void DoShareCompleted(const std::vector<uint8_t>&) override {}

private:
    using FormBase::Show;
    void _screenshot();
    void saveCard();
    void share(const std::string& button);

    std::string m_words;
    int m_kind = 1;
    BaseFrame* m_opener = nullptr;
};
