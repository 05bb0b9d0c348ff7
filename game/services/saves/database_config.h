#pragma once
#include <memory>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/content/asset.h"
#include "game/names.h"

namespace game {

// Changes the text of every save file before it is read: for saves of an older form.
class DatabaseConverter : public Object {
    REFLECTED(DatabaseConverter, Object)
public:
    virtual std::string Convert(std::string text) = 0;
};

class DatabaseConfig : public Asset {
    REFLECTED(DatabaseConfig, Asset)
    static void Describe(Fields<DatabaseConfig>& fields);

public:
    const std::string& GetSupportAddress() const { return _androidSupport; }
    // How long a queued record waits for further changes before it is written.
    TimeSpan GetProvidingDelay() const { return _providingDelay; }
    // Where the history of app versions is saved.
    const std::string& GetVersionKey() const { return _versionKey; }
    const std::vector<std::shared_ptr<DatabaseConverter>>& GetConverters() const { return _databaseConverters; }

private:
    std::string _androidSupport;
    std::string _iosSupport;
    TimeSpan _providingDelay = TimeSpan(TimeSpan::TicksPerSecond);
    std::string _versionKey = "ApplicationVersion";
    std::vector<std::shared_ptr<DatabaseConverter>> _databaseConverters;
};

}  // namespace game
