// What the saves hold after the process has died: killed at each of its calls to the system, so also before and after
// each write, at its start and while it mends what the one before left behind.
#include <fcntl.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/random.h"
#include "game/services/game_manager.h"
#include "game/services/saves/database_manager.h"
#include "tests/game/game_test.h"

namespace game {

struct KilledSavesTest : GameTest {
    // Outlives the killed processes. A round is written into all records of its kind.
    struct Progress {
        int begun = 0, written = 0;
    };
    struct Shared {
        Progress together, queued, single;
        char error[200] = {};
    };
    Shared& shared =
        *new (mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Shared;

    ~KilledSavesTest() override { munmap(&shared, sizeof(Shared)); }

    // The store begins anew, finds what the last process has left, and goes on.
    void Play(uint64_t seed) {
        Start<GameManager, DatabaseManager>();
        Check(shared.together, {"wallet", "cards", "offers"});
        Check(shared.queued, {"tokens", "tasks"});
        Check(shared.single, {"settings"});

        RandomStream random(seed);
        const auto nextRound = [&](int round) {
            return std::vector<std::string>{std::to_string(round), std::string(random.Range(0, 3000), '"')};
        };
        Advance(shared.together, [&](int round) {
            Get<DatabaseManager>().ProvideTogether([&] {
                for (const char* key : {"wallet", "cards", "offers"})
                    Get<DatabaseManager>().ProvideByQueue(key, nextRound(round));
            });
        });
        Advance(shared.queued, [&](int round) {
            for (const char* key : {"tokens", "tasks"}) Get<DatabaseManager>().ProvideByQueue(key, nextRound(round));
            Get<DatabaseManager>().FlushPendingWrites();
        });
        Advance(shared.single,
                [&](int round) { Get<DatabaseManager>().ProvideImmediatly("settings", nextRound(round)); });
    }

    static void Advance(Progress& progress, const std::function<void(int round)>& write) {
        write(++progress.begun);
        progress.written = progress.begun;
    }

    void Check(Progress& progress, const std::vector<const char*>& keys) {
        std::vector<int> rounds;
        for (const char* key : keys)
            rounds.push_back(Get<DatabaseManager>().Contain(key)
                                 ? std::stoi(Get<DatabaseManager>().Receive<std::vector<std::string>>(key)->front())
                                 : 0);
        for (size_t i = 0; i < keys.size(); ++i)
            if (rounds[i] != rounds[0] || rounds[i] < progress.written || rounds[i] > progress.begun)
                snprintf(shared.error, sizeof shared.error, "%s holds round %d, %s %d; written: %d, begun: %d", keys[0],
                         rounds[0], keys[i], rounds[i], progress.written, progress.begun);
        progress = {rounds[0], rounds[0]};
    }
};

// From now on this process stops for its parent before each call to the system, but for those that change no file.
static void StopBeforeCalls() {
    std::vector<sock_filter> filter{BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr))};
    const auto answer = [&](unsigned call, unsigned how) {
        filter.push_back(BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, call, 0, 1));
        filter.push_back(BPF_STMT(BPF_RET | BPF_K, how));
    };
    for (const unsigned call :
         {SYS_newfstatat, SYS_read, SYS_close, SYS_mmap, SYS_munmap, SYS_brk, SYS_futex, SYS_fstat})
        answer(call, SECCOMP_RET_ALLOW);
    answer(SYS_fsync, SECCOMP_RET_ERRNO | 0);  // done at once: what a process has written outlives it anyway
    filter.push_back(BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_TRACE));
    const sock_fprog program{static_cast<unsigned short>(filter.size()), filter.data()};
    ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
    raise(SIGSTOP);
    prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0);
    prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program);
}

// Runs `work` in a process of its own and kills that before its nth such call. False when it was done earlier.
static bool RunAndKill(int calls, const std::function<void()>& work) {
    const pid_t process = fork();
    if (process == 0) {
        dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
        StopBeforeCalls();
        work();
        _exit(0);
    }
    int status = 0;
    waitpid(process, &status, 0);
    ptrace(PTRACE_SETOPTIONS, process, nullptr, PTRACE_O_TRACESECCOMP);
    for (int i = 0; i <= calls; ++i) {
        ptrace(PTRACE_CONT, process, nullptr, nullptr);
        waitpid(process, &status, 0);
        if (WIFEXITED(status)) return false;
        if (!WIFSTOPPED(status) || WSTOPSIG(status) != SIGTRAP) throw std::runtime_error("the process has failed");
    }
    kill(process, SIGKILL);
    waitpid(process, &status, 0);
    return true;
}

TEST_F(KilledSavesTest, HoldAllOrNothingOfEachStep) {
    int kills = 0;
    for (int calls = 0; kills < 220; ++calls) {
        if (RunAndKill(calls, [&] { Play(kills); }))
            ++kills;
        else
            calls = 0;
        ASSERT_STREQ(shared.error, "") << "after a kill at call " << calls;
    }
    for (const auto& file : std::filesystem::directory_iterator(folder.path))
        EXPECT_EQ(file.path().string().find("unreadable"), std::string::npos) << file.path();
}

}  // namespace game
