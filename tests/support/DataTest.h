// Data files of the test's own: a folder of what ships and a writable one, empty at first.
#pragma once

#include <string>

class DataTest : public testing::Test {
protected:
    DataTest();
    ~DataTest() override;

    void ship(const std::string& name, const std::string& bytes);   // among the shipped files
    void write(const std::string& name, const std::string& bytes);  // in the writable folder

private:
    std::string m_folder;
};
